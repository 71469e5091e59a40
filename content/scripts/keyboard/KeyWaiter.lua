-- Waits for a note or chord, played on an instrument or clicked on the screen, and notices wrong notes on the way.
local KeyWaiter = {}
KeyWaiter.__index = KeyWaiter

-- Seconds after which the microphone no longer takes one of the app's own sounds for a new note.
local OWN_SOUND = 0.5
-- One stroke may be reported as several keys, and later than its verdict; all within these seconds is that stroke.
local STROKE = 0.25
local DOUBLE_CLICK = 0.5
local OCTAVE = 12
-- Strokes in a row of the right key in another octave that are let pass without a word.
local MOST_OCTAVES_OFF = 1
-- More strokes than these that are off by the same few semitones may be the right key of an instrument that sounds another.
local LARGEST_SHIFT = 3
local MOST_ALIKE = 3
-- Texts that speak of keys; an instrument without any brings its own.
KeyWaiter.tooHigh = "996914"
KeyWaiter.tooLow = "996915"
KeyWaiter.shifted = "996916"

-- Timers die with `node`. Without a session only clicks count. Set `onAdvice(text)` to show what helps to find the key: it is
-- called after each such mistake, and with nil when that is found. The click that opened the lesson may still sound.
function KeyWaiter.new(node, session)
  return setmetatable({
    node = node, session = session, sounding = {}, own = {}, deafUntil = Time.Time + OWN_SOUND, calmUntil = 0, octavesOff = 0,
    found = {},
  }, KeyWaiter)
end

-- Whoever strikes one of the keys that may be `meant` in another octave is told so. Without them, those are the awaited ones.
function KeyWaiter:Wait(midis, onRight, onWrong, meant)
  local missing = {}
  for _, midi in ipairs(midis) do
    missing[midi] = true
  end
  self.nextStroke = math.max(Time.Time, self.calmUntil)
  self.wanted = { midis = midis, meant = meant or midis, missing = missing, onRight = onRight, onWrong = onWrong }
  self:Listen(self.wanted)
end

function KeyWaiter:Cancel()
  self.wanted = nil
end

function KeyWaiter:Listen(wanted)
  if not self.session then
    return
  end
  self.session:Await(wanted.midis, function()
    if self.wanted == wanted and Time.Time < self.deafUntil then
      self:Listen(wanted)
    elseif self.wanted == wanted then
      -- `Hear` doesn't notice a key that is struck while the app still sounds it.
      self.session.hasHeard = true
      self:Succeed()
    end
  end)
end

-- To be called when the app itself strikes a note, which must not count as the learner's.
function KeyWaiter:IgnoreOwnSound()
  self.deafUntil = Time.Time + OWN_SOUND
  self.calmUntil = self.deafUntil + STROKE
end

-- Runs the action when a real instrument can be heard again, unless the answer has come by then. Whoever is shown a key
-- strikes it at once.
function KeyWaiter:WhenHearing(action)
  local wanted = self.wanted
  local deafFor = self.deafUntil - Time.Time
  if deafFor <= 0 then
    return action()
  end
  self.node:After(deafFor, function()
    if wanted and self.wanted == wanted then
      action()
    end
  end)
end

function KeyWaiter:Succeed()
  local wanted = self.wanted
  self.wanted = nil
  self.calmUntil = math.max(self.calmUntil, Time.Time + STROKE)
  self.octavesOff = 0
  self.shift = nil
  -- None is missing any more: these are all the keys that were awaited.
  self.found = wanted.missing
  self:Advise(nil)
  wanted.onRight()
end

function KeyWaiter:Click(midi)
  self:IgnoreOwnSound()
  if self.session then
    self.session:RestartSilence()
  end
  local wanted = self.wanted
  if wanted and wanted.missing[midi] ~= nil then
    wanted.missing[midi] = false
    self:Accept(midi)
    self:CheckKeys(wanted)
  elseif wanted and not (midi == self.accepted and Time.Time < self.acceptedAt + DOUBLE_CLICK) then
    self.shift = nil -- No instrument has moved this one.
    self:Reject(wanted, midi)
  end
end

-- The second click of a double one on a right key is no mistake.
function KeyWaiter:Accept(midi)
  self.accepted = midi
  self.acceptedAt = Time.Time
end

-- Takes the keys that sound now, whenever they change, and returns the learner's. One that begins while the waiter is deaf, or the
-- app `isPlaying`, is the app's own until it ends.
function KeyWaiter:Hear(midis, isPlaying)
  local before = self.sounding
  local ownBefore = self.own
  local played = {}
  self.sounding = {}
  self.own = {}
  for _, midi in ipairs(midis) do
    if ownBefore[midi] or not before[midi] and (isPlaying or Time.Time < self.deafUntil) then
      self.own[midi] = true
    else
      self.sounding[midi] = before[midi] or Time.Time
      table.insert(played, midi)
      if not before[midi] then
        self:Suspect(midi)
      end
    end
  end
  if self.session then
    self.session.hasHeard = self.session.hasHeard or #played > 0
  end
  if self.wanted and #self.wanted.midis > 1 then
    self:CheckKeys(self.wanted)
  end
  return played
end

-- Several keys may also be set down one after the other: each was clicked, or still sounds since it was struck for this chord.
function KeyWaiter:CheckKeys(wanted)
  for midi, isMissing in pairs(wanted.missing) do
    if isMissing and (self.sounding[midi] or 0) < self.nextStroke then
      return
    end
  end
  self:Succeed()
end

-- An overtone of the right key looks like a wrong one, so the verdict gets time to come first.
function KeyWaiter:Suspect(midi)
  local wanted = self.wanted
  if not wanted or wanted.missing[midi] ~= nil or Time.Time < self.calmUntil then
    return
  end
  self.calmUntil = Time.Time + STROKE
  self.node:After(STROKE / 2, function()
    if self.wanted == wanted then
      self:Reject(wanted, midi)
    end
  end)
end

function KeyWaiter:Reject(wanted, midi)
  local octave
  for _, right in ipairs(wanted.meant) do
    if midi ~= right and (midi - right) % OCTAVE == 0 then
      octave = midi > right and self.tooHigh or self.tooLow
    end
  end
  local shift = midi - wanted.meant[1]
  self.octavesOff = octave and self.octavesOff + 1 or 0
  self.alike = shift == self.shift and self.alike + 1 or 1
  self.shift = shift
  wanted.onWrong(midi)
  -- A key that has just been right sounds as it should.
  local isShifted = self.found[midi] == nil and math.abs(shift) <= LARGEST_SHIFT and self.alike > MOST_ALIKE
  local advice = isShifted and self.shifted or self.octavesOff > MOST_OCTAVES_OFF and octave
  self:Advise(advice and StrRes.GetText(advice) or nil)
end

function KeyWaiter:Advise(text)
  if self.onAdvice and (text or self.advice) then
    self.advice = text
    self.onAdvice(text)
  end
end

return KeyWaiter
