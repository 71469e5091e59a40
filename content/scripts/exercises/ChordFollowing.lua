-- A song plays, and each change of its chords is answered with the new name.
local ChordButtons = require "ChordButtons"
local Judge = require "ExerciseJudge"
local TapRow = require "TapRow"
local Track = require "ExerciseTrack"

local ChordFollowing = {}
ChordFollowing.__index = ChordFollowing

local SILENT_CHANGES = 4
local WRONG_SECONDS = 0.6
-- Beats before a change at which its button lights up.
local LIGHT_LEAD = 1

function ChordFollowing.new(stage, root, play)
  local self = setmetatable({
    stage = stage, play = play, quarter = 60 / play.bpm, lastPressed = 0, settled = 0, cuts = 0,
  }, ChordFollowing)
  local beats = {}
  for beat = 1, play.beats do
    beats[beat] = { beat - 1, 1 }
  end
  self.row = TapRow.new(root:Find("Row"), { notes = beats, beats = play.beats }, { dots = true, bar = play.beats })
  self.tile = root:Find("Current")
  self.buttons = ChordButtons.new(stage.transform:Find("Keys"), play.choices, function(name) self:Press(name) end)
  self.answers = {}
  -- What the lit buttons tell does not count as heard.
  for index, change in ipairs(play.changes) do
    self.answers[index] = { wrongs = 0, isVoid = change.shown }
  end
  self.track = Track.load(stage, play)
  return self
end

function ChordFollowing:Run()
  self.stage:Say(self.stage.lesson.right)
  self.stage:SetProgress(1, #self.answers)
  self.track:PlayToEnd()
  local worths = {}
  for _, answer in ipairs(self.answers) do
    if not answer.isVoid then
      table.insert(worths, Judge.change(answer.late, self.play.beats, answer.wrongs))
    end
  end
  return Judge.mean(worths)
end

-- The change that is in force, or will be within some beats; nil during the count-in.
function ChordFollowing:ChangeWithin(beats)
  local time = self.track:Time() + beats * self.quarter
  local change, index = Track.cueAt(self.play.changes, time)
  if change.at <= time then
    return change, index
  end
end

-- The change that a name now answers. One whose button is lit can be named from then on.
function ChordFollowing:Asked()
  local coming, index = self:ChangeWithin(LIGHT_LEAD)
  if coming and coming.shown then
    return coming, index
  end
  return self:ChangeWithin(Judge.CHANGE_LEAD)
end

-- Beyond the changes whose buttons light up, nothing on the screen tells of a change while it can still be answered.
function ChordFollowing:Update()
  self.row:SetBeat(self.track:Time() / self.quarter % self.play.beats)
  local coming = self:ChangeWithin(LIGHT_LEAD)
  if coming ~= self.coming and coming.shown then
    self:Light(coming.chord)
  end
  self.coming = coming
  local change, index = self:Asked()
  if not change then
    return
  end
  if index ~= self.index then
    self.index = index
    if index - self.lastPressed > SILENT_CHANGES then
      self.stage:Pause()
    end
  end
  if index > self.settled and self:BeatsSince(change) >= self.play.beats then
    self:Settle(index, nil)
  end
end

function ChordFollowing:BeatsSince(change)
  return (self.track:Time() - change.at) / self.quarter
end

function ChordFollowing:Light(name)
  self.lit = name
  self.buttons:LightOnly(name)
end

-- Shows what became of a change: its name if it was answered.
function ChordFollowing:Settle(index, name)
  self.settled = index
  self.tile:Require(Text, "Chord").Value = name or "?"
  self.stage:SetProgress(index, #self.answers)
  self:Light(name)
end

function ChordFollowing:Press(name)
  local change, index = self:Asked()
  if not (change and self.stage:IsRunning()) then
    return
  end
  self:Update()
  local answer = self.answers[index]
  self.lastPressed = index
  if name ~= change.chord then
    answer.wrongs = answer.wrongs + 1
    self.buttons:Light(name, "wrong")
    self.tile:After(WRONG_SECONDS, function() self.buttons:LightOnly(self.lit) end)
  elseif not answer.late then
    answer.late = self:BeatsSince(change)
    self:Settle(index, name)
    self.tile:GetBelow(Particles):Play()
  end
end

-- The first changes that a pause cuts do not count, if they weren't answered yet.
function ChordFollowing:OnPause()
  local answer = self.answers[self.index or 0]
  self.track:Pause()
  if answer and not (answer.late or answer.isVoid) and self.cuts < Judge.CUTS_LEFT_OUT then
    answer.isVoid = true
    self.cuts = self.cuts + 1
  end
end

function ChordFollowing:OnContinue()
  self.lastPressed = self.index or 0
  self.track:Play()
end

function ChordFollowing:OnEnd()
  self.track:Stop()
end

return ChordFollowing
