-- Echo on keys or frets: a phrase sounds, or stands on the staff, and the learner finds its notes at their own pace.
-- An exercise is `EchoStage.extend()` whose `Prepare` calls `SetBoard`.
local EngineSession = require "EngineSession"
local ExerciseStage = require "ExerciseStage"
local Judge = require "ExerciseJudge"
local KeyWaiter = require "KeyWaiter"
local NoteLanes = require "NoteLanes"

local EchoStage = setmetatable({}, ExerciseStage)
EchoStage.__index = EchoStage

local WRONG_COST = 0.2
local GLOW_COST = 0.5
local WRONG_FOR_REPEAT = 2
local WRONG_FOR_GLOW = 4
local SILENCE = 10
-- Seconds after a mistake in which one may correct oneself before the phrase sounds again.
local CORRECTION = 1
-- People answer a little early: this many seconds before the phrase's last beat is over.
local EARLY = 0.2
local RIGHT = "#57D5C8"
local SHOWN = "#F3C641"
local OCTAVE = 12
local LIT_SHARE = 0.85
local RIGHT_SECONDS = 0.5
local SLOT_SPACING = 170

function EchoStage.extend()
  return setmetatable(ExerciseStage.extend(), EchoStage)
end

-- A board offers `Light(midi, color, seconds)` and `Glow(midis)`, and calls its `onPress`. The real instrument is heard as
-- well, unless the microphone is refused.
function EchoStage:SetBoard(board, instrument)
  self.session = EngineSession.new(instrument)
  self.session.onKeys = function(midis) self.waiter:Hear(midis, not self.awaited) end
  self.board = board
  self.waiter = KeyWaiter.new(self.transform, self.session)
  self.waiter.onAdvice = function(text) self:Invite(text) end
  board.onPress = function(midi)
    self.pressed = midi
    self.waiter:Click(midi)
  end
  self:Bind("Replay", function() self.event = self.event or "replay" end)
  local isAnswered
  self:AskToListen(function() isAnswered = true end)
  coroutine.yield(function() return isAnswered end)
end

function EchoStage:AskToListen(onAnswer)
  LuaInterfaces.GetInstance():GetRecordPermission(function(answer)
    if self.session then
      self:SetHearing(answer == PermissionUtils.SUCCESS)
      onAnswer()
    end
  end)
end

function EchoStage:SetHearing(hears)
  self.session:SetHearing(hears)
  if hears then
    self.session:Open()
    self.session:Play()
  end
end

function EchoStage:Update()
  if self.session.hears then
    self:MissesMicrophone(function() self:SetHearing(false) end)
  elseif self.session:HasMicrophoneAgain() then
    self:Pause()
    self:Continue()
  end
end

function EchoStage:Continue()
  local function goOn() ExerciseStage.Continue(self) end
  if self.session and self.session:HasMicrophoneAgain() then
    self:AskToListen(goOn)
  else
    goOn()
  end
end

function EchoStage:StopListening()
  if self.session then
    self.waiter:Cancel()
    self.session:Close()
    self.session = nil
    self.waiter.session = nil
  end
end

function EchoStage:OnEnd()
  self:StopListening()
end

function EchoStage:Run(play)
  local worths = {}
  self.isRead = play.mode == "read"
  self.transform:Search("Replay").Active = not self.isRead
  for index, phrase in ipairs(play.rounds) do
    self:SetProgress(index, #play.rounds)
    self.phrase = phrase
    self.isLit = index <= play.lit
    self.worth = 1
    self:Pose()
    for note = 1, #phrase.notes do
      self:Seek(note)
    end
    worths[index] = math.max(0, self.worth)
    self:Resolve()
  end
  return Judge.mean(worths)
end

function EchoStage:MidiOf(note)
  return NoteLanes.midi(self.phrase.notes[note][3])
end

function EchoStage:Pose()
  local row = self.transform:Search("Slots")
  local count = #self.phrase.notes
  row:DestroyChildren(1)
  self.slots = {}
  for note = 1, self.isRead and 0 or count do
    self.slots[note] = row:Find("Slot"):Clone()
    self.slots[note].X = (note - (count + 1) / 2) * SLOT_SPACING
    self.slots[note].Active = true
  end
  self:Draw(self.isRead)
  self:Repeat()
end

function EchoStage:Draw(isShown)
  local area = self.transform:Search("Picture")
  area:DestroyChildren()
  self.transform:Search("Slots").Active = not isShown
  self.picture = isShown and NoteLanes.new(area, self.phrase, { draw = self.isRead and "staff" or "line" })
end

-- Waits until the phrase may be answered. Whoever taps the key that was `missed` has heard enough, which is returned as "right".
-- A phrase that is to be read stays silent until it is solved.
function EchoStage:Repeat(missed)
  local event
  if not (missed and self.isRead) then
    self.followed = 0
    self.latest = nil
    self.mayBeginAnew = missed ~= nil
  end
  if not self.isRead then
    self:Say(self.lesson.left)
    self:Sound(self.isLit)
    self.pressed = nil
    local answered = self.phrase.beats - EARLY * self.phrase.bpm / 60
    self:WaitFor(function() return self.beat >= answered or not self:IsSounding() or missed and self.pressed == missed end)
    if missed and self.pressed == missed then
      self:Hush()
      event = "right"
    end
  end
  self:Invite(self.advice)
  return event
end

function EchoStage:Invite(advice)
  self.advice = advice
  self:Say(advice or not self.session.hears and self.toClick or self.lesson.right)
end

function EchoStage:Sound(isLit)
  local notes = self.phrase.notes
  local next = 1
  self.beat = 0
  self:Play(self.phrase, function(beat)
    self.beat = beat or 0
    if self.picture then
      self.picture:SetBeat(beat)
    end
    if not beat then
      next = 1
    elseif isLit and notes[next] and beat >= notes[next][1] then
      self.board:Light(self:MidiOf(next), SHOWN, LIT_SHARE * notes[next][2] * 60 / self.phrase.bpm)
      next = next + 1
    end
  end)
end

-- Waits for what the learner does next: "right", "wrong", "retold", "replay", or nil after a long silence.
function EchoStage:NextEvent(midi, seconds)
  self.event = nil
  self.awaited = midi
  self:OnContinue()
  self:WaitFor(function() return self.event end, seconds or SILENCE)
  self.awaited = nil
  self.waiter:Cancel()
  return self.event
end

function EchoStage:OnContinue()
  if self.awaited then
    self:Invite(self.advice)
    self.waiter:Wait({ self.awaited }, function() self.event = "right" end, function(midi)
      self.event = self:IsRetold(midi) and "retold" or "wrong"
    end, { self.awaited, self:NextFollowed() })
  end
end

-- The end of a phrase that is being answered already would begin anew.
function EchoStage:OnPause()
  if self.awaited then
    self:Hush()
  end
  self.overlay:Search("HearsNothing").Active = self.session:HearsNothing()
  self.waiter:Cancel()
end

-- Whoever plays the phrase from its beginning, in whatever octave, will play this next.
function EchoStage:NextFollowed()
  return self:MidiOf(self.followed % #self.phrase.notes + 1)
end

-- Returns whether the note went on from there, or began anew, in the phrase's own octave.
-- After a mistake its first note always begins anew.
function EchoStage:Follow(midi)
  if (midi - self:NextFollowed()) % OCTAVE > 0 or not self.latest and midi == self:MidiOf(1) then
    self.followed = 0
  end
  local next = self:NextFollowed()
  self.followed = (midi - next) % OCTAVE == 0 and self.followed % #self.phrase.notes + 1 or 0
  return midi == next
end

-- After a mistake, or once the phrase was heard again, it may be played from its beginning, through notes that were found before.
-- The latest right note once more, where another one comes next, is a mistake, though the phrase may begin with it.
function EchoStage:IsRetold(midi)
  local isStuck = midi == self.latest and midi ~= self:NextFollowed()
  local follows = (not isStuck or midi == self:MidiOf(1)) and self:Follow(midi)
  self.latest = isStuck and midi or nil
  if follows then
    self.waiter:Accept(midi)
  end
  return follows and not isStuck and self.mayBeginAnew
end

function EchoStage:Seek(note)
  local midi = self:MidiOf(note)
  local wrong = 0
  local silences = 0
  local isGlowing = false
  local isRepeated = false
  local event = self:NextEvent(midi)
  while event ~= "right" do
    local nextEvent
    if event == "wrong" then
      wrong = wrong + 1
      self.worth = self.worth - WRONG_COST
      self.mayBeginAnew = true
      self.transform:Search("Question"):Shake(0.25, 8)
    elseif event == "retold" then
      self.latest = self:MidiOf(self.followed)
      self.board:Light(self.latest, RIGHT, RIGHT_SECONDS)
    elseif not event then
      silences = silences + 1
    end
    if not isGlowing and (wrong >= WRONG_FOR_GLOW or silences > 1) then
      isGlowing = true
      self.worth = self.worth - GLOW_COST
      self.board:Glow({ midi })
    elseif event == "replay" or (not event and silences == 1) then
      isRepeated = wrong >= WRONG_FOR_REPEAT
      nextEvent = self:Repeat(midi)
    elseif event == "wrong" and wrong >= WRONG_FOR_REPEAT and not isRepeated then
      nextEvent = self:NextEvent(midi, CORRECTION) or "replay"
    end
    event = nextEvent or self:NextEvent(midi)
  end
  self:Follow(midi)
  self.latest = midi
  self.waiter:Accept(midi)
  self:ShowFound(note)
end

function EchoStage:ShowFound(note)
  self.board:Glow({})
  self.board:Light(self:MidiOf(note), RIGHT, RIGHT_SECONDS)
  if self.picture then
    self.picture:Mark(note, "Perfect")
  else
    local tile = self.slots[note]:Find("Found")
    tile:GetBelow(Text).Value = self.phrase.notes[note][3]:match("^%D+")
    tile.Active = true
  end
end

-- Hear it, do it, then see what it was.
function EchoStage:Resolve()
  self:Cheer(true)
  self:Wait(1)
  self:Draw(true)
  self:Sound(true)
  self:WaitForSilence()
  self:Wait(0.4)
end

return EchoStage
