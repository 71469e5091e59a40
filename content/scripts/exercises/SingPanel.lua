-- Sing the line: notes run towards the ball, and each is judged as it passes.
local NoteLanes = require "NoteLanes"
local Tally = require "ExerciseTally"
local Track = require "ExerciseTrack"

SingPanel = require("ExerciseStage").extend()

local SHORTEST_JUDGED = 0.3
local DETECT_LEAD = 0.2
local BEAT_WIDTH = 210
local LINE_X = 470
local SILENT_BARS = 2
local BREATH_BEATS = 2

-- The app reports each judged note to `SingManager.instance`.
SingManager = {}

function SingPanel:Prepare(play)
  self.play = play
  self.tally = Tally.new(play, SHORTEST_JUDGED)
  self.phase = self.transform:Require(Text, "Phase")
  self.lyric = self.transform:Find("Lyric")
  self.encouragement = self.transform:Find("Encouragement")
  self:DrawNotes()
  self:AskForMicrophone()
  local path = Track.fetch(self, play)
  self.panel:SetMusicXmlData(play.beats, play.beatType, play.bpm, play.bars)
  self.panel:SetAudioBytesForLua(nil, path)
  coroutine.yield(function() return self.panel:Mp3Loaded() end)
  SingManager.instance = { SetSingNoteItemEffectText = function(index, grade) self:OnJudged(index, grade) end }
end

-- After a refusal the start card says why, and only the back button is left, until a missing microphone is plugged in.
function SingPanel:AskForMicrophone()
  local line = self.overlay:Require(Text, "SecondLine")
  local isAllowed
  local wasMissing
  LuaInterfaces.GetInstance():GetRecordPermission(function(answer)
    isAllowed = answer == PermissionUtils.SUCCESS
    wasMissing = not PermissionUtils.HasMicrophone
    if not isAllowed and not self.transform.IsDestroyed then
      line.Value = StrRes.GetText(wasMissing and "994008" or "403203")
    end
  end)
  coroutine.yield(function() return isAllowed or wasMissing and PermissionUtils.HasMicrophone end)
  if not isAllowed then
    line.Value = self.lesson.right
    self:AskForMicrophone()
  end
end

-- All cues become one long melody. Single bars have no words, so they show their syllables.
function SingPanel:DrawNotes()
  local play = self.play
  local notes = {}
  local heard = {}
  self.notesBefore = {}
  for _, cue in ipairs(play.cues) do
    self.notesBefore[cue] = #notes
    for _, note in ipairs(cue.notes) do
      local word = play.rounds and play.draw ~= "staff" and NoteLanes.syllable(note[3], play.tonic) or NoteLanes.word(note)
      table.insert(notes, { cue.at / self.tally.quarter + note[1], note[2], note[3], word })
      heard[#notes] = cue["do"] ~= "try" or nil
    end
  end
  local melody = { notes = notes, tonic = play.tonic }
  local low = play.tonic:match("[CDEF]") and 4 or 3
  local octave = { { 0, 1, play.tonic .. low }, { 0, 1, play.tonic .. (low + 1) } }
  self.lanes = NoteLanes.new(self.transform:Find("Lanes"), melody, {
    draw = play.draw, names = true, words = true, beatWidth = BEAT_WIDTH, lineX = LINE_X,
    beats = play.beats, beatType = play.beatType,
    range = NoteLanes.range({ melody, { notes = octave } }),
  })
  for index in pairs(heard) do
    self.lanes:Fade(index)
  end
  self.lanes:SetBeat(0)
end

-- Makes all notes from a time on unsung.
function SingPanel:ResetFrom(time)
  self.nextHit = nil
  self.lastSung = time
  for index, hit in ipairs(self.tally.hits) do
    if hit.time >= time then
      hit.block = self.notesBefore[hit.cue] + hit.index
      hit.grade = nil
      hit.sing = self.lanes.blocks[hit.block][1]:GetOrAdd(Sing)
      hit.sing:Init(index)
      hit.sing:SetNote(hit.cue.notes[hit.index][3], hit.seconds)
      hit.sing.Due = hit.time
      self.lanes:Mark(hit.block, nil)
      self.nextHit = self.nextHit or index
    end
  end
  self.nextHit = self.nextHit or #self.tally.hits + 1
end

function SingPanel:Run()
  self:ResetFrom(0)
  self.panel:PlayMusic()
  self:WaitFor(function() return self.panel:IsEnding() end)
  self.missReason = self.panel.MissReason
  self.mayBeLate = self.panel.MayBeLate
  return self.tally:Score()
end

function SingPanel:Update()
  if self:MissesMicrophone() then
    return
  end
  local time = self.panel:GetPlayTime()
  local hits = self.tally.hits
  local cue = Track.cueAt(self.play.cues, time)
  self.lanes:SetBeat(time / self.tally.quarter)
  self.phase.Value = Track.phaseAt(self.play.cues, time)
  if cue ~= self.cue or self.lanes.current ~= self.note then
    self.note = self.lanes.current
    self:ShowLyric(cue)
  end
  if cue ~= self.cue then
    self.cue = cue
    self:SetProgress(cue.row + 1, self.play.cues[#self.play.cues].row + 1)
  end
  while hits[self.nextHit] and hits[self.nextHit].time - DETECT_LEAD <= time + Time.DeltaTime / 2 do
    hits[self.nextHit].sing:SetCanDetect(true)
    self.nextHit = self.nextHit + 1
  end
  if cue["do"] ~= "try" and not self.play.rounds then
    self.lastSung = time
  end
  local isSilent = time - self.lastSung > (SILENT_BARS + (self.play.rounds and 2 or 0)) * self.play.beats * self.tally.quarter
  self.encouragement.Active = isSilent
end

function SingPanel:ShowLyric(cue)
  local words = {}
  local sung = math.max(0, (self.lanes.current or 0) - self.notesBefore[cue])
  for index, note in ipairs(cue.notes) do
    words[index] = NoteLanes.word(note)
  end
  self.lyric.Active = table.concat(words) ~= ""
  table.insert(words, math.min(sung, #words) + 1, "</color>")
  self.lyric:GetBelow(Text).Value = "<color=#F3C641>" .. table.concat(words)
end

function SingPanel:OnJudged(index, grade)
  if not self:IsRunning() then
    return
  end
  local hit = self.tally.hits[index]
  local praise = self.transform:Find("Grade")
  hit.grade = grade
  self.lanes:Mark(hit.block, grade)
  if grade ~= "Miss" then
    self.lastSung = self.panel:GetPlayTime()
    praise:Get(Text).Value = grade
    praise:Get(Animator):Play("flash")
  end
end

-- The song goes on with the phrase that was cut, which may be one whose last note was still being judged.
function SingPanel:OnPause()
  local time = self.panel:GetPlayTime()
  local hits = self.tally.hits
  self.overlay:Search("HearsNothing").Active = hits[1].grade ~= nil and PermissionUtils.HasMicrophone and not self.panel.HasHeard
  for _, hit in ipairs(hits) do
    time = hit.grade and time or math.min(time, hit.time)
  end
  self.resumeAt = Track.cueAt(self.play.cues, time).at
  self.panel:StopMusic()
end

function SingPanel:OnContinue()
  self:ResetFrom(self.resumeAt)
  self.panel:SeekPlay(math.max(0, self.resumeAt - BREATH_BEATS * self.tally.quarter))
end

function SingPanel:OnEnd()
  self.panel:EndExercise()
end
