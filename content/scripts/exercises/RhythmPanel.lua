-- Tap a row: the beats of a song, a bar that was heard or read, two hands at once, or a whole melody.
local TapDrum = require "TapDrum"
local TapRow = require "TapRow"
local Tally = require "ExerciseTally"
local Track = require "ExerciseTrack"

RhythmPanel = require("ExerciseStage").extend()

local SILENT_ROWS = 2
-- Seconds after which a frame comes late; its taps may have come at any time since the one before.
local LATE_FRAME = 0.05
local REMINDER_WIDTH = 640
-- The row of a song stands higher, and its ball must still keep clear of the title.
local RAISE_FOR_NEXT_ROW = 56
local LOW_HOP = 74
local REASONS = { TooLate = "996664", TooEarly = "996665" }
local TOO_MANY = "996667"
local GRADE_COLORS = { Perfect = "#F3C641", Good = "#57D5C8" }

function RhythmPanel:Prepare(play)
  self.play = play
  self.game = MusicNameTools.GetRhythmGameType(play.mode)
  self.tally = Tally.new(play)
  self.phase = self.transform:Require(Text, "Phase")
  self.lastTappedRow = -1
  self.review = TapReview()
  self.lastFrame = 0
  self.tapsSince = 0
  self:SetUpDrums(MusicNameTools.GetRhythmUIType(play.mode) == "drum" and "Drum" or "Bird")
  if self.game == "song" then
    self.transform:Find("Row").Y = self.transform:Find("Row").Y + RAISE_FOR_NEXT_ROW
  end
  self:DrawRows()
  self.track = Track.load(self, play)
end

function RhythmPanel:SetUpDrums(look)
  local function drum(name, key, hand)
    return TapDrum.new(self.transform:Find(name), key, function() self:Tap(hand) end)
  end
  local hasTwo = self.game == "both"
  self.drums = hasTwo and { drum("LeftDrum", "F", "left"), drum("RightDrum", "J", "right") } or { drum(look, "Space", "right") }
  self.transform:Require(Text, "Advice").Value = StrRes.GetText(hasTwo and "996629" or "996628")
  local reminder = self.overlay:Search("HearsNothing")
  reminder.Width = REMINDER_WIDTH
  reminder:GetBelow(Text).Value = StrRes.GetText(hasTwo and "996629" or "996666")
end

function RhythmPanel:Run()
  self.track:PlayToEnd()
  self.tally:ShowHits(self.review)
  local reason = REASONS[self.review.Reason]
  self.mayBeLate = reason ~= nil
  reason = self.tally:HasTooManyTaps() and TOO_MANY or reason
  self.missReason = reason and StrRes.GetText(reason)
  return self.tally:Score()
end

function RhythmPanel:Update()
  local time = self.track:Time()
  local cues = self.play.cues
  local cue, index = Track.cueAt(cues, time)
  if cue ~= self.cue then
    self:Enter(index)
  end
  self.row:SetBeat(math.min((time - cue.at) / self.tally.quarter, cue.beats))
  self.phase.Value = Track.phaseAt(cues, time)
  for _, drum in ipairs(self.drums) do
    drum:ReadKey()
  end
  for _, hit in ipairs(self.tally:Overdue(self.tapsSince)) do
    self:Show(hit)
  end
  -- The next frame may still bring a tap that came during a late one.
  self.tapsSince = time - self.lastFrame > LATE_FRAME and self.lastFrame or time
  self.lastFrame = time
  if self:IsSilent() then
    self:Pause()
  end
end

function RhythmPanel:IsSilent()
  return self.cue.row - self.lastTappedRow > SILENT_ROWS
end

-- All rows are drawn behind the start card, one a frame: drawing one while the learner taps would hold up a frame.
function RhythmPanel:DrawRows()
  self.rows = {}
  self.previews = {}
  for index, cue in ipairs(self.play.cues) do
    if not self.rows[cue.row] then
      self.rows[cue.row] = self:DrawRow("Row", cue, { covered = self.game == "echo", dots = self.game == "beat" })
      self.previews[cue.row] = self.game == "song" and self:DrawRow("NextRow", self.play.cues[index + 1], { plain = true })
      self:ShowRow(cue.row, false)
      if index == 1 then
        self:Enter(1)
      end
      coroutine.yield()
    end
  end
end

function RhythmPanel:DrawRow(place, cue, options)
  options.pulse = self.play.beatType == 8 and 1.5 or 1
  options.bar = self.play.beats * 4 / self.play.beatType
  options.hop = self.game == "song" and LOW_HOP or nil
  options.width = self.play.cues[1].beats
  return cue and TapRow.new(self.transform:Find(place), cue, options)
end

function RhythmPanel:ShowRow(row, isShown)
  self.rows[row].root.Active = isShown
  if self.previews[row] then
    self.previews[row].root.Active = isShown
  end
end

function RhythmPanel:Enter(index)
  local cues = self.play.cues
  local before = self.cue and self.cue.row
  self.cue = cues[index]
  if self.cue.row ~= before then
    if before then
      self:ShowRow(before, false)
    end
    self:ShowRow(self.cue.row, true)
    self.row = self.rows[self.cue.row]
    self:SetProgress(self.cue.row + 1, cues[#cues].row + 1)
  elseif Track.isSecondTry(cues, index) then
    self.row:Uncover()
    for note in ipairs(self.cue.notes) do
      self.row:Mark(note, nil)
    end
  end
  -- The first hit may have been tapped early, while the row before was still shown.
  for _, hit in ipairs(self.tally.hits) do
    if hit.grade then
      self:Show(hit)
    end
  end
end

function RhythmPanel:Tap(hand)
  if not self:IsRunning() then
    return
  end
  local time = self.track:Time()
  if time - self.tapsSince > LATE_FRAME then
    time = self.tally:MomentOf(self.tapsSince, time, hand)
  end
  local hit = self.tally:Tap(time, hand)
  self.review:Tap(time, Tally.KEYS[hand])
  self.lastTappedRow = self.cue.row
  if hit then
    self:Show(hit)
    self:Praise(hit.grade)
  elseif self.tally:BarAt(time) then
    self.row:Stamp((time - self.cue.at) / self.tally.quarter)
  end
end

function RhythmPanel:Show(hit)
  if hit.cue ~= self.cue then
    return
  elseif hit.hand == "left" then
    self:ShowLeft(hit)
  elseif not self.row.isCovered then
    self.row:Mark(hit.index, hit.grade)
  elseif hit.grade ~= "Miss" then
    self.row:Stamp(hit.cue.notes[hit.index][1])
  end
end

-- The row shows the right hand's part. What the left one leaves out spoils the tile over which it was due.
function RhythmPanel:ShowLeft(hit)
  local tile = self.row:TileAt(self.play.left[hit.index][1])
  if tile and hit.grade == "Miss" then
    self.row:Mark(tile, "Miss")
  end
end

function RhythmPanel:Praise(grade)
  local label = self.transform:Require(Text, "Grade")
  label.Value = grade
  label.Color = GRADE_COLORS[grade] or GRADE_COLORS.Good
  label.Node:Get(Animator):Play("flash")
end

function RhythmPanel:OnPause()
  self.overlay:Search("HearsNothing").Active = self:IsSilent()
  self.track:Pause()
  self.tally:Void(self.track:Time())
end

function RhythmPanel:OnContinue()
  self.lastTappedRow = self.cue.row - 1
  self.track:Play()
end

function RhythmPanel:OnEnd()
  if self.track then
    self.track:Stop()
  end
end
