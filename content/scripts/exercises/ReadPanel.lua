-- A slide of two pages. Each has a sentence and a sound, which is drawn while it plays.
local Cards = require "SoundCards"
local CourseServer = require "CourseServer"

ReadPanel = require("ExerciseStage").extend()
ReadPanel.startsAtOnce = true

local SIDES = { "left", "right" }
local SWIPE_PIXELS = 80
local SLIDE_SECONDS = 0.3
local LOW_HOP = 74
-- Six-eight is counted by its six small beats first, then by its two large ones.
local COUNTED_IN_SIX_EIGHT = { left = 0.5, right = 1.5 }

-- Opened by hand, it shows the slides of the course that the panel brings, one after the other.
function ReadPanel:FetchLesson(onLesson)
  self.panel:SendRequest(function(reply)
    local listed = Json.Decode(reply).payload.lessons
    local slides = {}
    local function fetchFrom(index)
      if index > #listed then
        self.slides = slides
        onLesson(slides[1])
      elseif listed[index].lessonType ~= "slide" then
        fetchFrom(index + 1)
      else
        CourseServer.lesson(self.transform, listed[index]._id, function(slide)
          table.insert(slides, slide)
          fetchFrom(index + 1)
        end)
      end
    end
    fetchFrom(1)
  end)
end

function ReadPanel:Prepare()
  self.book = self.transform:Find("Book")
  self.onward = self.transform:Find("Onward")
  self.pages = self.book.Children
  for number, page in ipairs(self.pages) do
    page:Require(Button, "SoundTile").OnClick:Add(function() self:Sound(number) end)
  end
  self:Bind("Previous", function() self:Turn(1) end)
  self:Bind("Following", function() self:Turn(2) end)
  self:Bind("Onward", function() self.isDone = true end)
  self.book:Add(LuaEventListener).onEndDrag:AddListener(function(event)
    local distance = event.Position.X - event.PressPosition.X
    if math.abs(distance) > SWIPE_PIXELS then
      self:Turn(distance < 0 and 2 or 1)
    end
  end)
  local wheel = self.book:Add(WheelSteps)
  wheel.Sideways = true
  wheel.OnStep:Add(function(step) self:Turn(step > 0 and 2 or 1) end)
end

function ReadPanel:Run()
  for _, slide in ipairs(self.slides or { self.lesson }) do
    self:Show(slide)
    self:WaitFor(function() return self.hasReadAll end)
    self.onward.Active = true
    self:Say(nil)
    self:WaitFor(function() return self.isDone end)
    self:Hush()
  end
  return 1
end

function ReadPanel:Show(slide)
  local play = slide.payload
  local options = { draw = play.draw, words = true, names = true, hop = LOW_HOP, counted = play.counted }
  if play.metre == "6/8" then
    options.bar = 3
  end
  self.slide = slide
  self.hasReadAll = false
  self.pictures = {}
  self.isDone = false
  self.onward.Active = false
  self.overlay:Require(Text, "Title").Value = slide.name
  for number, side in ipairs(SIDES) do
    self.pages[number]:Require(Text, "Sentence").Value = slide[side]
    options.pulse = play.metre == "6/8" and COUNTED_IN_SIX_EIGHT[side] or nil
    self.pictures[number] = Cards.picture(self.pages[number]:Search("Picture"), play[side], options)
  end
  self:Say(StrRes.GetText("996401"))
  self:Open(1)
  self:Sound(1)
end

function ReadPanel:Open(number)
  self.page = number
  -- The anchors move, so that the page stays in place when the window changes its shape.
  self.book:KillTweens()
  self.book:TweenValue(self.book.AnchorMin.X, 1 - number, SLIDE_SECONDS, function(left)
    self.book.AnchorMin, self.book.AnchorMax = { left, 0 }, { left + 1, 1 }
  end)
  self.transform:Find("Previous").Active = number == 2
  self.transform:Find("Following").Active = number == 1
  self:SetProgress(number, #SIDES)
end

function ReadPanel:Turn(number)
  if number ~= self.page then
    self:Open(number)
    self:Sound(number)
  end
end

function ReadPanel:Sound(number)
  local sound = self.slide.payload[SIDES[number]]
  local picture = self.pictures[number]
  self:Play(sound, Cards.throb(self.pages[number]:Search("SoundTile"), function(beat)
    picture:SetBeat(beat)
    if beat and beat >= sound.notes[#sound.notes][1] and not self.hasReadAll then
      self.hasReadAll = number == #SIDES
      self:Say(StrRes.GetText("996201"))
    end
  end))
end

function ReadPanel:Update()
  if Input.Current:KeyWentDown("Left") then
    self:Turn(1)
  elseif Input.Current:KeyWentDown("Right") then
    self:Turn(2)
  end
end
