-- A session with the music engine: it plays a song, says which notes were heard, and records.
-- Set `onProgress(seconds)`, `onEnd()` and `onKeys(midis)` to hear from it, and `hasHeard` once a key is the learner's.
local EngineSession = {}
EngineSession.__index = EngineSession

-- A note is asked for this many real seconds ahead, and may be as much early or late.
EngineSession.Window = 0.2

local PRACTICE = 0
local PERFORMANCE = 1
local WITHOUT_LIMIT = 0
local WAITING_SLOT = 0
local KEEP_QUESTIONS = 0
local FORGET_QUESTIONS = 1
local SILENT_SECONDS = 5

local function bridge()
  return PlatformCommunication.GetInstance()
end

-- The app calls this when a recording has ended.
StaffPracticePanel = { OnGetRecordingFilePath = function(path) end }

-- With Instrument.Null the microphone stays off, and no note is ever heard.
function EngineSession.new(instrument)
  local self = { instrument = instrument, hears = instrument ~= Instrument.Null, speed = 1, position = 0, questions = {} }
  return setmetatable(self, EngineSession)
end

-- Without a song, or with one that has no track, the session only listens.
function EngineSession:Open(song, isPerformance)
  self:Close()
  self.isOpen = true
  self.position = 0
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

function EngineSession:Close()
  if self.isOpen then
    self:StopRecording()
    self.isOpen = false
    self.questions = {}
    bridge():Engo_EndAIPractice()
  end
end

function EngineSession:Tell(listener, value)
  if self.isOpen and listener then
    listener(value)
  end
end

function EngineSession:Advance(seconds)
  self.position = seconds
  self:Tell(self.onProgress, seconds)
  if not self.hears then
    self:CloseOverdue()
  end
end

function EngineSession:PlayFrom(seconds)
  self.position = math.max(seconds, 0)
  self.questions = {}
  bridge():Engo_AIPracticeSeek(self.position, FORGET_QUESTIONS)
  self:Play()
end

-- After so many seconds the song begins again, without its accompaniment but also without a break in the beat. `onEnd` has to
-- call `PlayFrom(0)` then.
function EngineSession:SetLoop(seconds)
  bridge():Engo_AIPracticeSetLoop(seconds or 0)
end

function EngineSession:Play()
  bridge():Engo_AIPracticePlay()
end

function EngineSession:Pause()
  self.questions = {}
  bridge():Engo_AIPracticePause()
end

-- Goes on listening for what was asked.
function EngineSession:JumpTo(seconds)
  self.position = seconds
  bridge():Engo_AIPracticeSeek(seconds, KEEP_QUESTIONS)
end

-- Stands at that second in silence, and goes on listening.
function EngineSession:HoldAt(seconds)
  bridge():Engo_AIPracticePlayOffRecordOn()
  bridge():Engo_AIPracticeSeek(seconds, KEEP_QUESTIONS)
end

function EngineSession:SetSpeed(ratio)
  self.speed = ratio
  bridge():Engo_AIPracticeSetRatio(ratio)
end

function EngineSession:SetMetronome(isOn)
  self.isTicking = isOn
  bridge():Engo_AIPracticeSetMetronomeOn(isOn)
end

function EngineSession:SetAccompaniment(isOn)
  bridge():Engo_AIPracticeSetAccompaniment(isOn)
end

-- Real seconds since that second of the song; negative before it.
function EngineSession:Since(seconds)
  return (self.position - seconds) / self.speed
end

function EngineSession:IsNear(seconds)
  return self:Since(seconds) >= -EngineSession.Window
end

-- To be called as soon as `seconds` is near. `answer` gets, by key, how many seconds late each heard one was.
function EngineSession:Ask(midis, seconds, answer)
  self.slot = (self.slot or WAITING_SLOT) + 1
  self.questions[self.slot] = { midis = midis, answer = answer, due = seconds }
  if self.hears then
    self.askedAt = self.askedAt or Time.Time
    bridge():Native_AIPracticeSniffChord(midis, self.slot, EngineSession.Window, 0, seconds)
  end
end

-- Calls `answer` when the keys are played, however long that takes. Only one such question is open at a time.
function EngineSession:Await(midis, answer)
  if self.hears then
    self.askedAt = self.askedAt or Time.Time
    self.questions[WAITING_SLOT] = { midis = midis, answer = answer }
    bridge():Native_AIPracticeSniffChord(midis, WAITING_SLOT, WITHOUT_LIMIT)
  end
end

function EngineSession:Answer(slot, lateness, matches)
  local question = self.questions[slot]
  local heard = {}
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
function EngineSession:HearsNothing(seconds)
  local isSilent = self.askedAt and not self.hasHeard and Time.Time - self.askedAt > (seconds or SILENT_SECONDS)
  return isSilent and self.hears and PermissionUtils.HasMicrophone or false
end

function EngineSession:RestartSilence()
  self.askedAt = self.askedAt and Time.Time
end

-- While it doesn't hear, only clicks count.
function EngineSession:SetHearing(hears)
  self:Close()
  self.hears = hears
  self.lacksMicrophone = not hears and not PermissionUtils.HasMicrophone
end

-- Whoever has a microphone and doesn't let it be used isn't asked again.
function EngineSession:HasMicrophoneAgain()
  return self.lacksMicrophone and PermissionUtils.HasMicrophone
end

function EngineSession:CloseOverdue()
  for slot, question in pairs(self.questions) do
    if self:Since(question.due) > EngineSession.Window then
      return self:Answer(slot, {}, {})
    end
  end
end

function EngineSession:StartRecording(song)
  local midis = {}
  local sizes = {}
  for index, chord in ipairs(song.chords) do
    sizes[index] = #chord.midi
    for _, midi in ipairs(chord.midi) do
      midis[#midis + 1] = midi
    end
  end
  self.isRecording = self.hears
  if self.isRecording then
    bridge():Engo_PerformanceModeStart(midis, sizes, #sizes)
  end
end

function EngineSession:StopRecording()
  if self.isRecording then
    self.isRecording = false
    bridge():Engo_PerformanceModeStop(0)
  end
end

return EngineSession
