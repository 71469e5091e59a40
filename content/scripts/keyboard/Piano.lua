-- The piano on the screen: its keys sound, light up and carry finger numbers. Keys are MIDI numbers.
local Piano = {}
Piano.__index = Piano

Piano.FingerColors = { "#57D5C8", "#1874FF", "#FFCC26", "#FF5533", "#BF75FF" }

local NAMES = { "C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B" }
-- The middle of each key of an octave, in white keys from its left edge.
local MIDDLES = { 0.5, 1, 1.5, 2, 2.5, 3.5, 4, 4.5, 5, 5.5, 6, 6.5 }
local MIDDLE_C = 60
local OCTAVE = 12
local WHITES = 7
local BLACK_WIDTH = 0.61
local SOUNDING = "#D9D2C5"
local WHITE = "#FFFFFF"
local PALE = { white = "#CBCDDD", black = "#ABAFC6" }
local SHORTEST_SOUND = 0.35
local RELEASE = 0.15
local DEPTH = 10
local SINK_SECONDS = 0.05
local RISE_SECONDS = 0.15

function Piano.NameOf(midi)
  return NAMES[midi % OCTAVE + 1] .. math.floor(midi / OCTAVE) - 1
end

local function isBlack(midi)
  return #NAMES[midi % OCTAVE + 1] > 1
end

local function middleOf(midi)
  return math.floor(midi / OCTAVE) * WHITES + MIDDLES[midi % OCTAVE + 1]
end

-- Whole octaves from C to C, at least two, with middle C as near the middle as may be.
local function rangeOf(midis)
  local low = math.floor(math.min(table.unpack(midis)) / OCTAVE) * OCTAVE
  local high = math.ceil(math.max(table.unpack(midis)) / OCTAVE) * OCTAVE
  high = math.max(high, math.min(low + 2 * OCTAVE, MIDDLE_C + OCTAVE))
  return math.min(low, high - 2 * OCTAVE), high
end

-- The piano has at least the given keys. Set `onPress` to hear of clicks.
function Piano.new(node, midis)
  local self = setmetatable({
    node = node, keys = {}, speaker = node:Get(AudioSource), fingers = { L = {}, R = {} },
  }, Piano)
  self.low, self.high = rangeOf(midis)
  self.whites = middleOf(self.high) - middleOf(self.low) + 1
  for midi = self.low, self.high do
    self:AddKey(midi)
  end
  return self
end

-- The left and right edge of a key, as shares of the piano's width.
function Piano:SpanOf(midi)
  local middle = middleOf(midi) - middleOf(self.low) + 0.5
  local half = isBlack(midi) and BLACK_WIDTH / 2 or 0.5
  return (middle - half) / self.whites, (middle + half) / self.whites
end

function Piano:AddKey(midi)
  local node = self.node:Search(isBlack(midi) and "BlackKey" or "WhiteKey"):Clone()
  local left, right = self:SpanOf(midi)
  node.Name = "Key" .. Piano.NameOf(midi)
  node.Active = true
  node.AnchorMin, node.AnchorMax = { left, 0 }, { right, 1 }
  local key = {
    node = node, lit = node:Require(Image, "Lit"), name = node:Require(Text, "Name"), finger = node:Require(Image, "Finger"),
    number = node:Require(Text, "Number"), leftHand = node:Search("LeftHand"), isDown = false,
  }
  key.name.Value = midi % OCTAVE == 0 and Piano.NameOf(midi) or ""
  key.fingerY = key.finger.Node.Y
  self.keys[midi] = key

  local pointer = node:Get(LuaEventListener)
  pointer.onPointerDown:AddListener(function() self:Press(midi) end)
  pointer.onPointerUp:AddListener(function() self:Release(midi) end)
end

function Piano:Press(midi)
  local key = self.keys[midi]
  if key.pale then
    return
  end
  key.held = self:Strike(midi)
  self:Paint(key)
  if self.onPress then
    self.onPress(midi)
  end
end

function Piano:Release(midi)
  local key = self.keys[midi]
  if key.held then
    self:Damp(key.held, SHORTEST_SOUND - key.held.Time)
    key.held = nil
    self:Paint(key)
  end
end

function Piano:Strike(midi)
  local key = self.keys[midi]
  key.clip = key.clip or ResLoader.LoadKeyboardNoteClip(Piano.NameOf(midi))
  return self.speaker:PlayOneShot(key.clip)
end

function Piano:Damp(voice, delay)
  self.node:TweenValue(1, 0, RELEASE, function(volume) voice.Volume = volume end)
    :Delay(math.max(delay, 0)):OnComplete(function() voice:Stop() end)
end

-- Plays a key without showing which.
function Piano:Sound(midi, seconds)
  self:Damp(self:Strike(midi), seconds)
end

function Piano:Paint(key)
  local struck = key.light or not key.pale and (key.held or key.isHeard) and SOUNDING or nil
  local color = struck or key.pale
  if color then
    key.lit.Node.Active = true
    key.lit.Color = color
  end
  key.finger.Color = key.light and WHITE or key.fingerColor or WHITE
  if key.isDown ~= (struck ~= nil) then
    self:Move(key, struck ~= nil)
  end
end

-- A key keeps its colour until it is up again.
function Piano:Move(key, isDown)
  local depth = isDown and DEPTH or 0
  local seconds = isDown and SINK_SECONDS or RISE_SECONDS
  key.isDown = isDown
  key.lit.Node:KillTweens()
  key.finger.Node:KillTweens()
  key.finger.Node:TweenY(key.fingerY - depth, seconds)
  key.lit.Node:TweenY(DEPTH - depth, seconds):OnComplete(function()
    key.lit.Node.Active = isDown or key.pale ~= nil
  end)
end

function Piano:Light(midi, color, seconds)
  local key = self.keys[midi]
  if key.timer then
    key.timer:Stop()
  end
  key.light = color
  self:Paint(key)
  key.timer = self.node:After(seconds, function()
    key.light = nil
    self:Number(midi)
  end)
end

local function setOf(midis)
  local set = {}
  for _, midi in ipairs(midis) do
    set[midi] = true
  end
  return set
end

-- These keys pulse, and no others.
function Piano:Glow(midis)
  for _, glow in ipairs(self.glows or {}) do
    glow.Active = false
  end
  self.glows = {}
  for index, midi in ipairs(midis) do
    self.glows[index] = self.keys[midi].node:Search("Glow")
    self.glows[index].Active = true
  end
end

-- Holds down the keys that sound on the learner's own instrument.
function Piano:ShowHeard(midis)
  local heard = setOf(midis)
  for midi, key in pairs(self.keys) do
    if key.isHeard ~= heard[midi] then
      key.isHeard = heard[midi]
      self:Paint(key)
    end
  end
end

-- `fingers` has a number from 1 to 5 for each key under that hand, "L" or "R".
function Piano:ShowFingers(hand, fingers)
  local before = self.fingers[hand]
  self.fingers[hand] = fingers
  for midi in pairs(self.keys) do
    if fingers[midi] ~= before[midi] then
      self:Number(midi)
    end
  end
end

-- A key that is lit keeps the number of the finger that struck it.
function Piano:Number(midi)
  local key = self.keys[midi]
  local right = self.fingers.R[midi]
  local left = self.fingers.L[midi]
  local finger = right or left
  if not key.light then
    key.fingerColor = Piano.FingerColors[finger or 0]
    key.finger.Node.Active = finger ~= nil
    key.name.Node.Active = finger == nil
    key.number.Value = tostring(finger or "")
    key.leftHand.Active = left ~= nil and not right
    self:Paint(key)
  end
end

-- All other keys turn pale and silent.
function Piano:Limit(midis)
  local allowed = setOf(midis)
  for midi, key in pairs(self.keys) do
    key.pale = not allowed[midi] and PALE[isBlack(midi) and "black" or "white"] or nil
    self:Paint(key)
  end
end

function Piano:Silence()
  self.speaker:Stop()
  self:Glow({})
  self:ShowHeard({})
end

return Piano
