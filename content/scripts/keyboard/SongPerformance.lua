-- Performance: the song runs, and each note is graded by how close to its moment it was played.
local EngineSession = require "EngineSession"
local ExerciseJudge = require "ExerciseJudge"
local SongRun = require "SongRun"

local SongPerformance = SongRun.Define(true)

local SILENT_BARS = 4
-- What a note that was heard is worth, by its grade: "Miss" lies further from its moment than a tap may, but within the window.
local WORTH = { Perfect = 1, Good = 0.95, Miss = 0.6 }

function SongPerformance:Rewind(first)
  if first == 1 then
    self.lateness = {}
    self.clicks = TapReview()
    self.session:StartRecording(self.song)
  end
  for index = first, #self.song.chords do
    self.lateness[index] = {}
  end
  self.open = {}
  self.silentSince = nil
end

function SongPerformance:OnProgress(seconds)
  local chords = self.song.chords
  self:ShowTime(seconds)
  self:PointAt(self.song:ChordAt(seconds, self.current))
  while chords[self.next] and self.session:IsNear(chords[self.next].t) do
    self:Ask(self.next)
    self.next = self.next + 1
  end
end

function SongPerformance:Ask(index)
  local midis = self:KeysOf(index)
  if #midis == 0 then
    return
  end
  self.open[index] = true
  self.session:Ask(midis, self.song.chords[index].t, function(heard)
    for midi, late in pairs(heard) do
      self:Hit(index, midi, late)
    end
    self:Settle(index)
  end)
end

-- Only the first hit on a note counts: the microphone also hears a key that was clicked.
function SongPerformance:Hit(index, midi, late)
  local chord = self.song.chords[index]
  local hits = self.lateness[index]
  for note = 1, #chord.midi do
    if chord.midi[note] == midi and not hits[note] then
      hits[note] = late
      self.view:Hit(index, note, self.session.speed)
      return true
    end
  end
  return false
end

function SongPerformance:Click(midi)
  self.silentSince = nil
  self.clicks:Tap(self.session.position, midi)
  for index = math.max(1, self.current - 2), self.next - 1 do
    local late = self.session:Since(self.song.chords[index].t)
    if self.open[index] and late <= EngineSession.Window and self:Hit(index, midi, late) then
      return #self:Missing(index) == 0 and self:Settle(index)
    end
  end
end

function SongPerformance:Missing(index)
  local missing = {}
  for note, hand in ipairs(self.song.chords[index].hand) do
    if not (self.off[hand] or self.lateness[index][note]) then
      missing[#missing + 1] = note
    end
  end
  return missing
end

function SongPerformance:Settle(index)
  if not self.open[index] then
    return
  end
  self.open[index] = nil
  local missing = self:Missing(index)
  for _, note in ipairs(missing) do
    self.view.blocks:SetDim(index, note, true)
  end
  if #missing > 0 then
    self.view.staff:Mark(index, "Dot")
  else
    local grade = self:GradeOf(index)
    self.view.staff:Mark(index, grade == "Perfect" and "Tick" or "Near")
    self.view.blocks:Praise(self:HandOf(index), grade)
  end
  self:WatchSilence(index)
end

function SongPerformance:GradeOf(index)
  for _, late in pairs(self.lateness[index]) do
    if ExerciseJudge.grade(late * 1000) ~= "Perfect" then
      return "Good"
    end
  end
  return "Perfect"
end

function SongPerformance:HandOf(index)
  local hands = self.song.chords[index].hand
  return self.off[hands[#hands]] and hands[1] or hands[#hands]
end

-- Someone who plays wrong keys is still there; someone who plays nothing is waited for.
function SongPerformance:WatchSilence(index)
  local seconds = self.song.chords[index].t
  if next(self.lateness[index]) or next(self.lesson.waiter.sounding) then
    self.silentSince = nil
  elseif not self.silentSince then
    self.silentSince = seconds
  elseif seconds - self.silentSince > SILENT_BARS * self.song.barSeconds - self.song.beatSeconds / 8 then
    self.lesson:Pause()
  end
end

function SongPerformance:OnEnd()
  if next(self.off) then
    return self.lesson:OfferPerformance("996908", "996909")
  end
  local all = 0
  local heard = 0
  local worth = 0
  for index, chord in ipairs(self.song.chords) do
    all = all + #chord.midi
    for _, note in ipairs(self:Missing(index)) do
      self.clicks:Miss(chord.t, chord.midi[note])
    end
    for _, late in pairs(self.lateness[index]) do
      heard = heard + 1
      worth = worth + WORTH[ExerciseJudge.grade(late * 1000)]
    end
  end
  self.lesson:Finish(worth / all, heard / all, worth / math.max(heard, 1), self.clicks.Reason)
end

return SongPerformance
