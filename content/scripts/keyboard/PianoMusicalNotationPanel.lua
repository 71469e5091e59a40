-- A keyboard song: the staff above, blocks that fall towards the piano below, in practice or as a performance.
local KeyboardLesson = require "KeyboardLesson"
local KeyboardSong = require "KeyboardSong"
local SongPerformance = require "SongPerformance"
local SongPractice = require "SongPractice"
local SongView = require "SongView"

PianoMusicalNotationPanel = KeyboardLesson.Define("PianoMusicalNotationPanel", LessonType.Practice)

local HANDS = { "L", "R" }
local BUTTON_ON = "#F17A24"
local BUTTON_OFF = "#6551AD"
local INK = "#1E2452"
local WHITE = "#FFFFFF"
local DIM = "#FFFFFF8C"
local SPEED_STEPS = 10
local BUTTON_GAP = 24
-- Stored for all songs and days, as the guitar's are under names of their own.
local SPEED = "KeyboardSpeedSteps"
local METRONOME = "KeyboardMetronome"

function PianoMusicalNotationPanel:Load(loader)
  self.song = KeyboardSong.Load(loader, self.lesson, self.lesson.mp3, nil, self.lesson.lyric)
  return { self.song }
end

function PianoMusicalNotationPanel:Begin()
  self.view = SongView.new(self.transform, self.piano, self.song)
  self.off = {}
  self.practiceSpeed = 1
  self:BindTopRow()
  self.transform:Require(Slider, "SpeedSlider").Value = StoredSettings.GetInt(SPEED, SPEED_STEPS)
  self.session:SetMetronome(StoredSettings.GetInt(METRONOME) == 1)
  self:Start(self.playground:GetLessonState().highestScore > 0 and SongPerformance or SongPractice)
end

function PianoMusicalNotationPanel:BindTopRow()
  self:OfferFilm()
  self:Bind("Modes/Practice", function() self:Start(SongPractice) end)
  self:Bind("Modes/Performance", function() self:Start(SongPerformance) end)
  self:Bind("Sheet", self.OpenSheet)
  self:Bind("Speed", self.ToggleSpeedCard)
  self:Bind("Metronome", function()
    self.session:SetMetronome(not self.session.isTicking)
    StoredSettings.SetInt(METRONOME, self.session.isTicking and 1 or 0)
    self:ShowTopRow()
  end)
  for _, hand in ipairs(HANDS) do
    self:Bind("Hand" .. hand, function() self:ToggleHand(hand) end)
  end
  self.transform:Require(Slider, "SpeedSlider").OnValueChanged:Add(function(steps)
    StoredSettings.SetInt(SPEED, steps)
    self.practiceSpeed = steps / SPEED_STEPS
    self.session:SetSpeed(self.practiceSpeed)
    self:SetText("SpeedCard/Percent", steps * 100 / SPEED_STEPS .. "%")
    self:ShowTopRow()
  end)
end

-- The way back to the film of a show, or to the clip that teaches the song. It takes its place from the bar that shows the
-- progress.
function PianoMusicalNotationPanel:OfferFilm()
  local guide = self.lesson.guidesVideo[1]
  local isOfShow = GlobalData.IsSongOfShow(self.lesson.id)
  local clip = guide and guide.video or self.lesson.video._id
  if not isOfShow and clip == "" then
    return
  end
  local name = isOfShow and "Show" or "Clip"
  local button = self.transform:Search(name)
  local bar = self.progress.Parent
  button.Active = true
  bar.OffsetMin = { bar.OffsetMin.X + button.Width + BUTTON_GAP, bar.OffsetMin.Y }
  self:Bind(name, function()
    if isOfShow then
      return LuaInterfaces.GetInstance():switchPanel("VeskShowVideoPlayerPanel")
    end
    self:PlayVideo(clip)
    if guide then
      guide.isRead = true
      HttpRequest():setUrl("GameServer", "course/readGuide"):setMethod("POST")
        :set("userId", LuaInterfaces.GetInstance():getUserId()):set("staticFileId", clip):mustArrive():send()
    end
  end)
end

function PianoMusicalNotationPanel:ShowTopRow()
  local row = self.transform:Search("TopRow")
  local function paint(name, isOn)
    local button = row:Search(name)
    button:Get(Image).Color = isOn and BUTTON_ON or BUTTON_OFF
    button:Require(Image, "Icon").Color = isOn and INK or WHITE
  end
  local function choose(name, isOn, isOffered)
    local choice = row:Search(name)
    choice:Find("On").Active = isOn
    choice:Get(Button).Interactable = isOffered
    choice:Require(Text, "Text").Color = isOn and INK or isOffered and WHITE or DIM
  end

  choose("Practice", self.mode == SongPractice, true)
  choose("Performance", self.mode == SongPerformance, true)
  paint("Metronome", self.session.isTicking)
  paint("Speed", self.session.speed < 1)
  for _, hand in ipairs(HANDS) do
    local isUsed = self.song:UsesHand(hand)
    choose("Hand" .. hand, isUsed and not self.off[hand], isUsed)
  end
end

-- Begins at the bar of the chord `current`, if there is one.
function PianoMusicalNotationPanel:Start(mode, current)
  self.mode = mode
  self.transform:Search("SpeedCard").Active = false
  self.session:SetSpeed(mode == SongPractice and self.practiceSpeed or 1)
  self:ShowTopRow()
  local run = mode.new(self, self.off)
  run.current = current
  self:Run(run)
end

-- Only practice can be slowed down, so asking for the speed leads there, and from the card at the end into another pass.
function PianoMusicalNotationPanel:ToggleSpeedCard()
  if self.mode ~= SongPractice or not self.run then
    self:Start(SongPractice)
  end
  local card = self.transform:Search("SpeedCard")
  card.Active = not card.Active
end

function PianoMusicalNotationPanel:ToggleHand(hand)
  self.off[hand] = not self.off[hand] or nil
  self:Start(self.mode, self.mode == SongPractice and self.run and self.run.current or nil)
end

function PianoMusicalNotationPanel:OpenSheet()
  require("PianoTablaturePanel").Open(self.song)
end

function PianoMusicalNotationPanel:Advise(text)
  self.transform:Search("KeyAdvice").Active = text ~= nil
  self:SetText("KeyAdvice/Text", text or "")
end

function PianoMusicalNotationPanel:OfferPerformance(headingId, adviceId)
  local function perform()
    self.off = {}
    self:Start(SongPerformance)
  end

  self.transform:Search("SpeedCard").Active = false
  self:Prompt({
    heading = StrRes.GetText(headingId), advice = StrRes.GetText(adviceId),
    main = { "996907", perform }, second = { "301206", function() self:Start(self.mode) end },
  })
end

function PianoMusicalNotationPanel:Finish(score, pitch, rhythm, missReason)
  local state = self.playground:GetLessonState()
  state.score = score
  state.pitchScore = pitch
  state.rhythmScore = rhythm
  state.progress = 1
  state.duration = self.song.length

  local result = self:ShowResult(score, pitch, rhythm, missReason)
  result:SetReplayCallBack(function() self:Start(SongPerformance) end)
  result:SetRePracticeCallBack(function() self:Start(SongPractice) end)
  result:SetFavoritesCallBack(function(isFavorited) self.lesson.isFavorited = isFavorited end)
  self.playground:FinishCurrentLesson()
end
