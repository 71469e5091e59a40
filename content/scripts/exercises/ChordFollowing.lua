-- A song plays, and each change of its chords is answered with the new name.
local ChordKeys = require "ChordKeys"
local Judge = require "ExerciseJudge"
local TapRow = require "TapRow"
local Track = require "ExerciseTrack"

local ChordFollowing = {}
ChordFollowing.__index = ChordFollowing

local SILENT_CHANGES = 4

function ChordFollowing.new(stage, root, play)
  local self = setmetatable({ stage = stage, play = play, quarter = 60 / play.bpm, lastPressed = 0 }, ChordFollowing)
  local beats = {}
  for beat = 1, play.beats do
    beats[beat] = { beat - 1, 1 }
  end
  self.row = TapRow.new(root:Find("Row"), { notes = beats, beats = play.beats }, { dots = true, bar = play.beats })
  self.tile = root:Find("Current")
  self.keys = ChordKeys.new(stage.transform:Find("Keys"), play.choices, function(name) self:Press(name) end)
  self.answers = {}
  for index in ipairs(play.changes) do
    self.answers[index] = { wrongs = 0 }
  end
  self.track = Track.load(stage, play)
  return self
end

function ChordFollowing:Run()
  self.stage:Say(self.stage.lesson.right)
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

function ChordFollowing:Update()
  self.row:SetBeat(self.track:Time() / self.quarter % self.play.beats)
  local coming = self:ChangeWithin(1)
  if coming ~= self.coming and coming.shown then
    self.keys:LightOnly(coming.chord)
  end
  self.coming = coming
  local change, index = self:ChangeWithin(Judge.CHANGE_WINDOW)
  if index ~= self.index then
    self.index = index
    self.keys:LightOnly(change.shown and change.chord)
    self.tile:Require(Text, "Chord").Value = "?"
    self.stage:SetProgress(index, #self.answers)
    if index - self.lastPressed > SILENT_CHANGES then
      self.stage:Pause()
    end
  end
end

function ChordFollowing:Press(name)
  local change, index = self:ChangeWithin(Judge.CHANGE_WINDOW)
  if not (change and self.stage:IsRunning()) then
    return
  end
  self:Update()
  local answer = self.answers[index]
  self.lastPressed = index
  self.keys:Light(name, name == change.chord and "right" or "wrong")
  if name ~= change.chord then
    answer.wrongs = answer.wrongs + 1
  elseif not answer.late then
    answer.late = (self.track:Time() - change.at) / self.quarter
    self.tile:Require(Text, "Chord").Value = name
    self.tile:GetBelow(Particles):Play()
  end
end

function ChordFollowing:OnPause()
  local answer = self.answers[self.index or 0]
  self.track:Pause()
  if answer and not answer.late then
    answer.isVoid = true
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
