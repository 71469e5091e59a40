-- A session with the music engine: it plays a song, says which notes were heard, and records.
-- Set `onProgress(seconds)`, `onEnd()` and `onKeys(midis)` to hear from it, and `hasHeard` once a key is the learner's.
StaffPracticePanel = {}
StaffPracticePanel.__index = StaffPracticePanel

-- A note is asked for this many real seconds ahead, and may be as much early or late.
StaffPracticePanel.Window = 0.2

local PRACTICE, PERFORMANCE = 0, 1
local WITHOUT_LIMIT, WAITING_SLOT = 0, 0
local KEEP_QUESTIONS, FORGET_QUESTIONS = 0, 1
local SILENT_SECONDS = 5

local function bridge()
  return PlatformCommunication.GetInstance()
end

function StaffPracticePanel.OnGetRecordingFilePath(path)
  StaffPracticePanel.recordingPath = path
end

-- With Instrument.Null the microphone stays off, and no note is ever heard.
function StaffPracticePanel.new(instrument)
  local self = { instrument = instrument, hears = instrument ~= Instrument.Null, speed = 1, position = 0, questions = {} }
  return setmetatable(self, StaffPracticePanel)
end

-- Without a song, or with one that has no track, the session only listens.
function StaffPracticePanel:Open(song, isPerformance)
  self:Close()
  self.isOpen, self.position = true, 0
  local instrument = self.hears and self.instrument or Instrument.Null
  bridge():Engo_InitAIPractice(0, song and song.track or "", instrument, isPerformance and PERFORMANCE or PRACTICE,
    function(lateness, matches, slot) self:Answer(slot, lateness, matches) end,
    function() self:Tell(self.onEnd) end,
    function(seconds) self:Advance(seconds) end,
    function(midis) self:Tell(self.onKeys, midis) end)
  if song then
    bridge():Engo_AIPracticeInitMetronome(song.bpm, song.beats, song.beatType)
  end
  self:SetSpeed(self.speed)
  self:SetMetronome(self.isTicking == true)
end

function StaffPracticePanel:Close()
  if self.isOpen then
    self:StopRecording()
    self.isOpen, self.questions = false, {}
    bridge():Engo_EndAIPractice()
  end
end

function StaffPracticePanel:Tell(listener, value)
  if self.isOpen and listener then
    listener(value)
  end
end

function StaffPracticePanel:Advance(seconds)
  self.position = seconds
  self:Tell(self.onProgress, seconds)
  if not self.hears then
    self:CloseOverdue()
  end
end

function StaffPracticePanel:PlayFrom(seconds)
  self.position, self.questions = math.max(seconds, 0), {}
  bridge():Engo_AIPracticeSeek(self.position, FORGET_QUESTIONS)
  self:Play()
end

-- After so many seconds the song begins again, without its accompaniment but also without a break in the beat. `onEnd` has to
-- call `PlayFrom(0)` then.
function StaffPracticePanel:SetLoop(seconds)
  bridge():Engo_AIPracticeSetLoop(seconds or 0)
end

function StaffPracticePanel:Play()
  bridge():Engo_AIPracticePlay()
end

function StaffPracticePanel:Pause()
  self.questions = {}
  bridge():Engo_AIPracticePause()
end

-- Goes on listening for what was asked.
function StaffPracticePanel:JumpTo(seconds)
  self.position = seconds
  bridge():Engo_AIPracticeSeek(seconds, KEEP_QUESTIONS)
end

-- Stands at that second in silence, and goes on listening.
function StaffPracticePanel:HoldAt(seconds)
  bridge():Engo_AIPracticePlayOffRecordOn()
  bridge():Engo_AIPracticeSeek(seconds, KEEP_QUESTIONS)
end

function StaffPracticePanel:SetSpeed(ratio)
  self.speed = ratio
  bridge():Engo_AIPracticeSetRatio(ratio)
end

function StaffPracticePanel:SetMetronome(isOn)
  self.isTicking = isOn
  bridge():Engo_AIPracticeSetMetronomeOn(isOn)
end

function StaffPracticePanel:SetAccompaniment(isOn)
  bridge():Engo_AIPracticeSetAccompaniment(isOn)
end

-- Real seconds since that second of the song; negative before it.
function StaffPracticePanel:Since(seconds)
  return (self.position - seconds) / self.speed
end

function StaffPracticePanel:IsNear(seconds)
  return self:Since(seconds) >= -StaffPracticePanel.Window
end

-- To be called as soon as `seconds` is near. `answer` gets, by key, how many seconds late each heard one was.
function StaffPracticePanel:Ask(midis, seconds, answer)
  self.slot = (self.slot or WAITING_SLOT) + 1
  self.questions[self.slot] = { midis = midis, answer = answer, due = seconds }
  if self.hears then
    self.askedAt = self.askedAt or Time.Time
    bridge():Native_AIPracticeSniffChord(midis, self.slot, StaffPracticePanel.Window, 0, seconds)
  end
end

-- Calls `answer` when the keys are played, however long that takes. Only one such question is open at a time.
function StaffPracticePanel:Await(midis, answer)
  if self.hears then
    self.askedAt = self.askedAt or Time.Time
    self.questions[WAITING_SLOT] = { midis = midis, answer = answer }
    bridge():Native_AIPracticeSniffChord(midis, WAITING_SLOT, WITHOUT_LIMIT)
  end
end

function StaffPracticePanel:Answer(slot, lateness, matches)
  local question, heard = self.questions[slot], {}
  if not question then
    return
  end
  self.questions[slot] = nil
  for index, midi in ipairs(question.midis) do
    heard[midi] = matches[index] == 1 and lateness[index] / 1000 or nil
  end
  question.answer(heard)
end

-- Whether the microphone works, but for so many seconds no key of the learner's has reached it, nor ever before.
function StaffPracticePanel:HearsNothing(seconds)
  local isSilent = self.askedAt and not self.hasHeard and Time.Time - self.askedAt > (seconds or SILENT_SECONDS)
  return isSilent and self.hears and PermissionUtils.HasMicrophone or false
end

function StaffPracticePanel:RestartSilence()
  self.askedAt = self.askedAt and Time.Time
end

-- While it doesn't hear, only clicks count.
function StaffPracticePanel:SetHearing(hears)
  self:Close()
  self.hears, self.lacksMicrophone = hears, not hears and not PermissionUtils.HasMicrophone
end

-- Whoever has a microphone and doesn't let it be used isn't asked again.
function StaffPracticePanel:HasMicrophoneAgain()
  return self.lacksMicrophone and PermissionUtils.HasMicrophone
end

function StaffPracticePanel:CloseOverdue()
  for slot, question in pairs(self.questions) do
    if self:Since(question.due) > StaffPracticePanel.Window then
      return self:Answer(slot, {}, {})
    end
  end
end

function StaffPracticePanel:StartRecording(song)
  local midis, sizes = {}, {}
  for index, chord in ipairs(song.chords) do
    sizes[index] = #chord.midi
    for _, midi in ipairs(chord.midi) do
      midis[#midis + 1] = midi
    end
  end
  StaffPracticePanel.recordingPath, self.isRecording = nil, self.hears
  if self.isRecording then
    bridge():Engo_PerformanceModeStart(midis, sizes, #sizes)
  end
end

function StaffPracticePanel:StopRecording()
  if self.isRecording then
    self.isRecording = false
    bridge():Engo_PerformanceModeStop(0)
  end
end

return StaffPracticePanel
