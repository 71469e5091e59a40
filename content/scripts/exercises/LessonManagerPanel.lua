-- The board of a musicality station: its six lessons as stops on one line, and a card to share when all are done.
local CourseServer = require "CourseServer"
local Station = require "LessonManager_Manager"

LessonManagerPanel = require("ScriptPanel").extend()

local ICONS = {
  RhythmPanel = "Hand", SingPanel = "Microphone", KeyboardPanel = "Note", GuitarPerformPanel = "Note", ChordPanel = "Chord",
}

-- Face, edge and icon of a stop.
local LOOKS = {
  done = { "#57D5C8", "#0A8F86", "#1E2452" },
  next = { "#F3C641", "#CB9418", "#1E2452" },
  open = { "#FFFFFF", "#E6D3B0", "#1E2452" },
  closed = { "#E4DDCF", "#C9C0AE", "#8A8FA8" },
}

local MUSIC_AFTER = 0.5
local ONE_BEFORE_FIRST = "991002"
local FOR_BUYERS = "996690"

local app = LuaInterfaces.GetInstance()

function LessonManagerPanel:OnOpen()
  Station.board = self
  Station.nextOrder = nil
  self.stops = self.transform:Search("Stops").Children
  self:Bind("BackButton", function() self.panel:PopMe() end)
  self:Bind("Share", function() self:Share() end)
  self:Bind("Chooser/Board/CloseButton", function() self:ShowChooser(false) end)
  for index, stop in ipairs(self.stops) do
    stop:Get(Button).OnClick:Add(function() self:Choose(index) end)
  end
  for _, button in ipairs(self.transform:Search("Platforms"):GetAllBelow(Button)) do
    button.Node:Require(Text, "Caption").Value = PlatformTypes.Caption(button.Node.Name)
    button.OnClick:Add(function() app:ShareImage(button.Node.Name) end)
  end
  self.transform:Search(app:getRegion() == "CN" and "Mainland" or "Overseas").Active = true
  if Station.course then
    self:Load()
  else
    CourseServer.map(self.transform, function(map)
      Station.course = map.courses[1]
      self:Load()
    end)
  end
end

function LessonManagerPanel:OnResume()
  -- By then a lesson that follows by itself is open.
  self.transform:After(MUSIC_AFTER, function()
    if not self.panel.isFrozen then
      AudioManager.Instance:PlayMusic()
    end
  end)
  if self.course then
    self:Show()
  end
  self:Load()
end

function LessonManagerPanel:OnPurchase()
  self:Load()
end

-- A result counts at once; the server may be away, and learns of it later.
function LessonManagerPanel:Count(lesson, score)
  local listed = self.course.lessons[lesson.order + 1]
  local following = self.course.lessons[lesson.order + 2]
  listed.highestScore = math.max(tonumber(listed.highestScore), score)
  if following and ScoreRules.ScoreToStarLevel(score) > 0 then
    following.isEnabled = true
  end
end

function LessonManagerPanel:OnClose()
  Station.board = nil
  Station.course = nil
end

function LessonManagerPanel:Load()
  local listed = Station.course
  self.transform:Require(Text, "Name").Value = listed.chineseName
  self.transform:Require(Text, "Number/Text").Value = StrRes.Format("996636", tostring(listed.order + 1))
  self.transform:Search("Street").Active = listed.type == "busStop"
  self.transform:Search("River").Active = listed.type == "wharf"
  local function take(course)
    self.course = course
    self:Show()
    local wanted = Station.nextOrder
    Station.nextOrder = nil
    if wanted and course.lessons[wanted + 1] then
      self:Choose(wanted + 1)
    end
  end
  if self.course then
    CourseServer.course(self.transform, listed._id, take)
  else
    CourseServer.needCourse(self.panel, listed._id, take)
  end
end

function LessonManagerPanel:Show()
  local passed = 0
  local nextStop
  self.transform:Require(Text, "Description").Value = self.course.description
  for index, lesson in ipairs(self.course.lessons) do
    local stars = ScoreRules.ScoreToStarLevel(tonumber(lesson.highestScore))
    nextStop = nextStop or stars == 0 and index or nil
    passed = passed + (stars > 0 and 1 or 0)
    local isOpen = lesson.isUnlocked and lesson.isEnabled
    self:ShowStop(self.stops[index], lesson, stars,
      stars > 0 and "done" or index == nextStop and "next" or isOpen and "open" or "closed")
  end
  local line = self.transform:Search("Line")
  local teacher = self.transform:Search("Teacher")
  local reached = self.stops[nextStop or #self.stops]
  line:Find("Travelled"):TweenSize({ reached.X - self.stops[1].X + line.Height, line.Height }, 0.5)
  teacher.Active = nextStop ~= nil
  teacher.X = reached.X
  self.transform:Search("Finished").Active = passed == #self.stops
  self.transform:Search("Share").Active = passed == #self.stops
end

function LessonManagerPanel:ShowStop(stop, lesson, stars, look)
  local face, edge, ink = table.unpack(LOOKS[look])
  local disc = stop:Find("Disc")
  local image = disc:Get(Image)
  local isGame = lesson.lessonType == "game"
  stop.Active = true
  image.Color = face
  image.EdgeColor = edge
  for _, icon in ipairs(disc:Find("Icons").Children) do
    icon.Active = icon.Name == (ICONS[lesson.panel] or "Ear")
    icon:Get(Image).Color = ink
  end
  disc:Find("Lock").Active = not (lesson.isUnlocked and lesson.isEnabled)
  stop:Require(Text, "Lesson").Value = lesson.name
  stop:Find("Tick").Active = not isGame and stars > 0
  stop:Find("Stars").Active = isGame
  if isGame then
    stop:Require(StarController, "Stars"):SetViewImmediate(stars)
  end
end

function LessonManagerPanel:Choose(index)
  local listed = self.course.lessons[index]
  Station.nextOrder = nil
  if not listed.isEnabled then
    self.stops[index - 1]:Get(Animator):Play("hop")
    AndroidAgent.ShowToast(StrRes.GetText(ONE_BEFORE_FIRST))
  elseif not listed.isUnlocked then
    GiftBagPanel.Open()
    AndroidAgent.ShowToast(StrRes.GetText(FOR_BUYERS))
  else
    self:Launch(listed)
  end
end

-- Opens a lesson from the board, or in place of an exercise above it.
function LessonManagerPanel:Launch(listed, exercise)
  AudioManager.Instance:PlaySFXOnClickLessonItem()
  CourseServer.lesson((exercise or self).transform, listed._id, function(lesson)
    if exercise then
      exercise.panel:PopMe()
    end
    -- A second click may have been quicker than this reply.
    if not self.panel.isFrozen then
      lesson.courseId = self.course._id
      lesson.order = listed.order
      Station.open(lesson)
    end
  end)
end

function LessonManagerPanel:Share()
  local card = Screen.Current:ToPixels(self.transform:Find("Card").WorldRect)
  app:ScreenShot(math.floor(card.Width), math.floor(card.Height), card.X, card.Y)
  self:ShowChooser(true)
end

function LessonManagerPanel:ShowChooser(isShown)
  self.transform:Find("Chooser").Active = isShown
end
