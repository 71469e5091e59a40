-- A slide to touch: a heart, a flight of stairs or a stack of notes, below the slide's two sentences.
local Cards = require "SoundCards"
local CourseServer = require "CourseServer"
local Toys = require "SpecialToys"

SpecialPanel = require("ExerciseStage").extend()
SpecialPanel.startsAtOnce = true

local TOUCHES = 6

-- Opened by hand, it shows the first lesson of the course.
function SpecialPanel:FetchLesson(onLesson)
  CourseServer.map(self.transform, function(map)
    CourseServer.course(self.transform, map.courses[1]._id, function(course)
      CourseServer.lesson(self.transform, course.lessons[1]._id, onLesson)
    end)
  end)
end

function SpecialPanel:Prepare(play)
  for side, name in pairs({ left = "FirstSentence", right = "SecondSentence" }) do
    local button = self.transform:Search(name)
    button:Require(Text, "Text").Value = self.lesson[side]
    self:Bind(name, function() self:Play(play[side], Cards.throb(button:Find("Icon"))) end)
  end
  self:Bind("Onward", function() self.isDone = true end)
  self.touches = 0
  local toy = ResLoader.LoadAndInstantiate_Special(play.special, self.transform:Find("Toy"))
  self.hint, self.step = Toys[play.special](self, toy, play, function()
    self.touches = math.min(self.touches + 1, TOUCHES)
    self:SetProgress(self.touches, TOUCHES)
  end)
end

function SpecialPanel:Run()
  self:Say(StrRes.GetText(self.hint))
  self:SetProgress(0, TOUCHES)
  self:WaitFor(function() return self.touches == TOUCHES end)
  self:Say(nil)
  self.transform:Find("Onward").Active = true
  self:WaitFor(function() return self.isDone end)
  return 1
end

function SpecialPanel:Update()
  if self.step then
    self.step()
  end
end
