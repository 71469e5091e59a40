-- For each rhythm: hear it, play it back on one key, then play it once more from its tiles. The better try counts.
local ExerciseJudge = require "ExerciseJudge"
local ExerciseTally = require "ExerciseTally"
local TapRow = require "TapRow"

local RhythmDrill = {}
RhythmDrill.__index = RhythmDrill

local STEPS = {
  { caption = "997204" },
  { caption = "997205", isTry = true },
  { caption = "997206", isTry = true, showsTiles = true },
}
-- The engine only answers questions, so the key is asked for at every half beat: that also finds strokes too many.
local ASKED_EVERY = 0.5
-- Whoever is always early strikes before the first beat.
local FIRST_ASKED = -ASKED_EVERY
-- Seconds by which a verdict, or the microphone's report of a clicked key, may trail the stroke.
local LAG = 0.45
-- Seconds between two tries, which for the review all lie on one line of time.
local TRY_SECONDS = 100
local SILENT_ROWS = 2
local STROKE_LIGHT = 0.15
local STRUCK = "#57D5C8"
local OCTAVE = 12
-- What the pause says to whoever beats on other keys, by the reason that the result gives.
local ADVICE = { OctaveTooHigh = "996914", OctaveTooLow = "996915", Transposed = "994715" }

function RhythmDrill.FilesOf(record)
  return record.mp3, record.image
end

function RhythmDrill.Introduce(record)
  return "997202", record.desc, record.video._id
end

-- An item's notes after its bar of counting, in quarter beats, as TapRow and ExerciseTally take them.
local function soundOf(item)
  local quarter = 60 / item.bpm
  local notes = {}
  local function beatsOf(seconds)
    return math.floor(seconds / quarter * 4 + 0.5) / 4
  end

  for index, chord in ipairs(item.chords) do
    notes[index] = { beatsOf(chord.t - item.barSeconds), beatsOf(chord.d) }
  end
  local seconds = (item.chords[#item.chords].bar - 1) * item.barSeconds
  return { bpm = item.bpm, beats = beatsOf(seconds), seconds = seconds, notes = notes }
end

function RhythmDrill.new(lesson, items)
  local self = setmetatable({ lesson = lesson, session = lesson.session, items = items }, RhythmDrill)
  self.node = lesson.transform:Search("RhythmDrill")
  self.row = 1
  self.step = 1
  self.scores = {}
  self.silentTries = 0
  self.review = TapReview()
  self.crowdedTries = 0
  self.node.Active = true
  lesson.transform:Search("RhythmDesk").Active = true
  return self
end

-- A step that was cut short begins again.
function RhythmDrill:Resume()
  local item = self.items[self.row]
  local step = STEPS[self.step]
  self.item = item
  self.sound = soundOf(item)
  self.key = item.chords[1].midi[1]
  self.asked = FIRST_ASKED
  self.clickedAt = -math.huge
  self.hasPlayed = false
  self.node:DestroyChildren()
  self.tiles = TapRow.new(self.node, self.sound, { covered = not step.showsTiles, bar = item.beats })
  self.tally = step.isTry and ExerciseTally.new({
    bpm = item.bpm, beats = item.beats, beatType = item.beatType,
    cues = { { ["do"] = "try", row = 0, at = item.barSeconds, beats = self.sound.beats, notes = self.sound.notes } },
  })
  self.lesson:SetText("Step", self.row .. "/" .. #self.items)
  self.lesson:Say(StrRes.GetText(step.caption))
  self.lesson.piano:Glow(step.isTry and { self.key } or {})

  if self.step == 1 or not self.session.isOpen then
    self.session:Open(item)
  end
  self.session:SetAccompaniment(not step.isTry)
  self.session:SetMetronome(true)
  self.session:PlayFrom(0)
  self.session:SetLoop(self.step < #STEPS and item.barSeconds + self.sound.seconds)
end

function RhythmDrill:Pause() end

function RhythmDrill:BeatAt(seconds)
  return (seconds - self.item.barSeconds) * self.item.bpm / 60
end

function RhythmDrill:OnProgress(seconds)
  local item = self.item
  local beat = self:BeatAt(seconds)
  self.lesson:ShowCount(beat < 0 and item:BeatAt(seconds) or nil)
  self.tiles:SetBeat(beat < self.sound.beats and beat or nil)
  local steps = (self.row - 1) * #STEPS + self.step - 1 + math.max(0, math.min(beat / self.sound.beats, 1))
  self.lesson:SetProgress(steps / (#self.items * #STEPS))
  if self.tally then
    self:Listen()
    for _, hit in ipairs(self.tally:Overdue(seconds - LAG)) do
      self.tiles:Mark(hit.index, hit.grade)
    end
  end
  if seconds > item.barSeconds + self.sound.seconds + LAG then
    self:OnEnd()
  end
end

function RhythmDrill:Listen()
  local due = self.item.barSeconds + self.asked * 60 / self.item.bpm
  if self.asked < self.sound.beats and self.session:IsNear(due) then
    self.asked = self.asked + ASKED_EVERY
    self.session:Ask({ self.key }, due, function(heard)
      local late = heard[self.key]
      if late and math.abs(due + late - self.clickedAt) > LAG then
        self:Tap(due + late)
      end
    end)
  end
end

function RhythmDrill:Click(midi)
  if midi ~= self.key then
    self:Misplace(midi)
  elseif self.tally and self.asked > FIRST_ASKED then
    self.clickedAt = self.session.position
    self:Tap(self.clickedAt)
  end
end

-- The engine only answers for the key that is asked for.
function RhythmDrill:OnKeys(midis)
  local struck = midis[1]
  if struck ~= self.key and self.lesson.waiter.sounding[struck] == Time.Time then
    self:Misplace(struck)
  end
end

function RhythmDrill:Misplace(midi)
  if self.tally then
    local isOctave = (midi - self.key) % OCTAVE == 0
    local reason = isOctave and (midi > self.key and "OctaveTooHigh" or "OctaveTooLow") or "Transposed"
    self.missReason = (self.missReason or reason) == reason and reason or "Transposed"
  end
end

function RhythmDrill:Tap(seconds)
  local hit = self.tally:Tap(seconds)
  self.review:Tap(self:StartOfTry() + seconds)
  self.hasPlayed = true
  self.lesson.piano:Light(self.key, STRUCK, STROKE_LIGHT)
  if not (hit and STEPS[self.step].showsTiles) then
    self.tiles:Stamp(self:BeatAt(seconds))
  end
  if hit then
    self.tiles:Mark(hit.index, hit.grade)
  end
end

function RhythmDrill:StartOfTry()
  return (self.row * #STEPS + self.step) * TRY_SECONDS
end

function RhythmDrill:OnEnd()
  if self.tally then
    self.tally:ShowHits(self.review, self:StartOfTry())
    self.scores[self.row] = math.max(self.scores[self.row] or 0, self.tally:Score())
    self.crowdedTries = self.crowdedTries + (self.tally:HasTooManyTaps() and 1 or 0)
    self.silentTries = self.hasPlayed and 0 or self.silentTries + 1
    self.missReason = not self.hasPlayed and self.missReason or nil
  end
  self.row = self.row + math.floor(self.step / #STEPS)
  self.step = self.step % #STEPS + 1
  if self.row > #self.items then
    local hasTooMany = self.crowdedTries >= #self.items -- in half of the tries
    self.lesson:Finish(ExerciseJudge.mean(self.scores), hasTooMany and "TooMany" or self.review.Reason or self.missReason)
  elseif self.silentTries >= SILENT_ROWS * (#STEPS - 1) then
    self.silentTries = 0
    self.lesson:Pause(ADVICE[self.missReason])
  else
    self:Resume()
  end
end

return RhythmDrill
