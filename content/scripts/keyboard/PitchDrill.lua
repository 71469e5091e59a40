-- Three rounds over the same notes: with the key shown, from the staff, and by ear alone.
local ExerciseJudge = require "ExerciseJudge"
local StaffView = require "StaffView"

local PitchDrill = {}
PitchDrill.__index = PitchDrill

local ROUNDS = {
  { caption = "996301", showsKey = true, showsNote = true },
  { caption = "997203", showsNote = true, counts = true },
  { caption = "997201", counts = true },
}
local WORTH_BY_WRONG_KEYS = { [0] = 1, 0.5 }
local ITEM_SECONDS = 4
local WORTH_WHEN_SLOW = 0.7
local REPEAT_AFTER = 10
local SHOW_AFTER = 20
local WORTH_WHEN_SHOWN = 0.5
local SOUND_SECONDS = 1
local REST_SECONDS = 1.3
local RIGHT = "#57D5C8"

function PitchDrill.FilesOf(record)
  return nil, record.tipImage
end

function PitchDrill.Introduce(record)
  return "997201", record.tipDesc
end

local function mixed(items)
  local order = {}
  for index, item in ipairs(items) do
    table.insert(order, math.random(index), item)
  end
  return order
end

function PitchDrill.new(lesson, items)
  local self = setmetatable({ lesson = lesson, questions = {}, worths = {}, index = 1 }, PitchDrill)
  for _, round in ipairs(ROUNDS) do
    for _, item in ipairs(round.counts and mixed(items) or items) do
      table.insert(self.questions, { round = round, item = item, midis = item.chords[1].midi, wrong = 0, most = 1 })
    end
  end
  self.node = lesson.transform:Search("PitchDrill")
  self.node.Active = true
  self.staff = StaffView.new(self.node:Search("Staff"), items[1])
  self.ring = self.node:Require(Image, "Ring")
  local replay = self.node:Require(Button, "Replay").OnClick
  replay:Clear()
  replay:Add(function() self:Sound() end)
  return self
end

function PitchDrill:Resume()
  local lesson = self.lesson
  lesson.session:Open()
  lesson.session:Play()
  self.routine = self.node:StartCoroutine(function()
    while self.questions[self.index] do
      self:Ask(self.questions[self.index])
      coroutine.yield(REST_SECONDS)
    end
    self.routine = nil
    lesson:Finish(ExerciseJudge.mean(self.worths))
  end)
end

function PitchDrill:Pause()
  self.asked = nil
  if self.routine then
    self.routine:Stop()
  end
end

function PitchDrill:Sound()
  if self.asked then
    self.lesson.waiter:IgnoreOwnSound()
    self.lesson.piano:Sound(self.asked.midis[1], SOUND_SECONDS)
  end
end

function PitchDrill:ShowNote(isShown)
  self.node:Search("Page").Active = isShown
  self.node:Search("Ear").Active = not isShown
end

function PitchDrill:ShowKey(question)
  self:ShowNote(true)
  self.lesson.waiter:WhenHearing(function() self.lesson.piano:Glow(question.midis) end)
  self.lesson:SetText("Tip", question.item.record.tipDesc)
end

function PitchDrill:Ask(question)
  local lesson = self.lesson
  local round = question.round
  self.asked = question
  lesson:SetText("Step", self.index .. "/" .. #self.questions)
  self.staff:SetSong(question.item)
  self:ShowNote(round.showsNote == true)
  lesson:Say(StrRes.GetText(round.caption))
  lesson:SetText("Tip", "")
  self:Sound()
  lesson.waiter:Wait(question.midis, function() self:OnRight(question) end, function() self:OnWrong(question) end)
  if round.showsKey or not WORTH_BY_WRONG_KEYS[question.wrong] then
    self:ShowKey(question)
  end
  self:WatchClock(question)
end

function PitchDrill:WatchClock(question)
  local start = Time.Time
  local repeats = 0
  while self.asked do
    local seconds = Time.Time - start
    self.ring.FillAmount = question.round.counts and math.max(0, 1 - seconds / ITEM_SECONDS) or 0
    if seconds > ITEM_SECONDS then
      question.most = math.min(question.most, seconds > SHOW_AFTER and WORTH_WHEN_SHOWN or WORTH_WHEN_SLOW)
    end
    if seconds > (repeats + 1) * REPEAT_AFTER and repeats * REPEAT_AFTER < SHOW_AFTER then
      repeats = repeats + 1
      self:Sound()
      if seconds > SHOW_AFTER then
        self:ShowKey(question)
      end
    end
    coroutine.yield()
  end
end

function PitchDrill:OnWrong(question)
  question.wrong = question.wrong + 1
  self.node:Search("Staff"):Shake(0.3, 8)
  if not WORTH_BY_WRONG_KEYS[question.wrong] then
    self:ShowKey(question)
  end
end

function PitchDrill:OnRight(question)
  local lesson = self.lesson
  if question.round.counts then
    table.insert(self.worths, math.min(WORTH_BY_WRONG_KEYS[question.wrong] or 0, question.most))
  end
  self:ShowKey(question)
  self.staff:Mark(1, "Tick")
  lesson.piano:Glow({})
  lesson.piano:Light(question.midis[1], RIGHT, SOUND_SECONDS)
  lesson:SetProgress(self.index / #self.questions)
  self.asked = nil
  self.index = self.index + 1
end

return PitchDrill
