-- The end of an exercise: it closes the log, reports the score, shows the stars and leads on.
local CourseServer = require "CourseServer"
local Station = require "LessonManager_Manager"

local ExerciseResult = {}
ExerciseResult.__index = ExerciseResult

local STARS_AFTER = 0.4
local COUNT_SECONDS = 0.8
local NOT_REPORTED = "996620"
-- What is said of a passed exercise: this, or something of what was done there. The template's words are those of listening.
local PRAISE = "301225"
local PRAISE_OF = { RhythmPanel = "996643", SingPanel = "996644", KeyboardPanel = "301204", GuitarPerformPanel = "301204" }

function ExerciseResult.new(stage, score)
  local self = setmetatable({ stage = stage, lesson = stage.lesson, score = score }, ExerciseResult)
  self:Report()
  return self
end

-- A lesson that was opened by hand belongs to no course, and is not reported.
function ExerciseResult:Report()
  self.report = self.lesson.courseId and "sent" or "done"
  if self.report == "sent" then
    Station.board:Count(self.lesson, self.score)
    CourseServer.report(self.stage.transform, self.lesson, ScoreRules.Hundredths(self.score), function(isStored, isLate)
      self.report = isStored and "done" or "failed"
      self.isLate = isLate
      self:Proceed()
    end)
  end
end

function ExerciseResult:Show()
  local card = self.stage.transform:Search("Result")
  local stars = ScoreRules.ScoreToStarLevel(self.score)
  local label = card:Require(Text, "Score")
  card.Active = true
  card:Search("Passed").Active = stars > 0
  card:Search("Failed").Active = stars == 0
  card:Require(StarController, "Stars"):SetViewWithAnim(STARS_AFTER, 0, stars)
  card:TweenValue(0, ScoreRules.Hundredths(self.score), COUNT_SECONDS, function(value)
    label.Value = tostring(math.floor(value + 0.5))
  end)
  local shown = card:Search(stars > 0 and "Passed" or "Failed")
  local praise = math.random(2) == 1 and PRAISE or PRAISE_OF[self.stage.transform.Name]
  if stars > 0 and praise then
    shown:Require(Text, "Words").Value = StrRes.GetText(praise)
  end
  if self.stage.rightAnswers then
    local right, toPass = table.unpack(self.stage.rightAnswers)
    shown:Require(Text, "Words").Value = StrRes.Format("996654", tostring(right), tostring(toPass))
  end
  if stars == 0 and self.stage.missReason then
    shown:Require(Text, "Words").Value = self.stage.missReason
  end
  -- There is no check where the delay of the device is known.
  local mayCheck = stars == 0 and self.stage.mayBeLate and AndroidAgent.MayLatencyBeWrong()
  if mayCheck then
    shown:Require(Text, "Next/Text").Value = StrRes.GetText("994041")
  end
  local onward = stars > 0 and self.OpenNext or mayCheck and self.MeasureDelay or self.Leave
  shown:Require(Button, "Again").OnClick:Add(function() self:Choose(self.Repeat) end)
  shown:Require(Button, "Next").OnClick:Add(function() self:Choose(onward) end)
end

-- The way on waits for the report, and sends it again if it failed.
function ExerciseResult:Choose(way)
  self.way = way
  if self.report == "failed" then
    self:Report()
  end
  self:Proceed()
end

function ExerciseResult:Proceed()
  local way = self.way
  if way and self.report == "done" then
    self.way = nil
    way(self)
  elseif way and self.report == "failed" then
    self.way = nil
    AndroidAgent.ShowToast(StrRes.GetText(NOT_REPORTED))
  end
end

function ExerciseResult:Repeat()
  self.stage.panel:PopMe()
  Station.open(self.lesson)
end

-- The exercise begins again, with the delay check before it.
function ExerciseResult:MeasureDelay()
  AndroidAgent.WantLatencyMeasurement()
  self:Repeat()
end

-- The next lesson takes this one's place. Where it isn't open, or the server is away, the way leads over the board.
function ExerciseResult:OpenNext()
  local order = self.lesson.courseId and self.lesson.order + 1
  local following = order and Station.board.course.lessons[order + 1]
  if following and following.isEnabled and following.isUnlocked and not self.isLate then
    Station.board:Launch(following, self.stage)
  else
    Station.nextOrder = order
    self.stage.panel:PopMe()
  end
end

function ExerciseResult:Leave()
  self.stage.panel:PopMe()
end

return ExerciseResult
