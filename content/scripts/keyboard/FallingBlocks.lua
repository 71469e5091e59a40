-- A song's notes as blocks that fall towards their keys, coloured and numbered by finger.
local Piano = require "Piano"

local FallingBlocks = {}
FallingBlocks.__index = FallingBlocks

local EDGES = { "#3F9990", "#1153B7", "#B7921B", "#B73D24", "#8954B7" }
local GAP = 10
local SIDE_GAP = 10
local FULL_HEIGHT = 84
local SHINY_HEIGHT = 70
-- Units a second.
local SLOWEST = 170
local FASTEST = 330
local FINGERS = 5
local DIM = 0.3
local HALO_STRENGTH = "40"
-- The light comes from above left, so its picture is wider than what it falls on, which lies between these shares.
local LIT_FROM = 276 / 946
local LIT_TO = 916 / 946

-- Fast enough for the shortest note to have room for its number.
local function paceOf(chords)
  local pace = SLOWEST
  for _, chord in ipairs(chords) do
    pace = math.max(pace, 0.75 * FULL_HEIGHT / chord.d)
  end
  return math.min(pace, FASTEST)
end

function FallingBlocks.new(node, piano, chords)
  local self = setmetatable({
    node = node, piano = piano, belt = node:Search("Blocks"), blocks = {}, lines = {}, reach = {}, hits = {},
  }, FallingBlocks)
  self.pace = paceOf(chords)
  self:DrawLines()
  for index, chord in ipairs(chords) do
    self.blocks[index] = {}
    for note in ipairs(chord.midi) do
      self.blocks[index][note] = self:AddBlock(chord, note)
    end
  end
  return self
end

function FallingBlocks:DrawLines()
  local pattern = self.node:Search("Line")
  local whites = self.piano.whites
  for index = 1, whites - 1 do
    local line = pattern:Clone()
    line.AnchorMin, line.AnchorMax = { index / whites, 0 }, { index / whites, 1 }
    self.lines[index] = line
  end
end

function FallingBlocks:AddBlock(chord, note)
  local block = self.node:Find("Window/Block"):Clone(self.belt)
  local finger = chord.finger[note]
  local left, right = self.piano:SpanOf(chord.midi[note])
  local height = chord.d * self.pace - GAP
  block.AnchorMin, block.AnchorMax = { left, 0 }, { right, 0 }
  block.Active = true
  block.SizeDelta = { -2 * SIDE_GAP, height }
  block.Y = chord.t * self.pace

  local face = block:Get(Image)
  local number = block:Require(Text, "Number")
  face.Color = Piano.FingerColors[finger]
  face.EdgeColor = EDGES[finger]
  number.Value = tostring(finger)
  number.Node:SetScale(math.min(1, height / FULL_HEIGHT))
  block:Find("Shine").Active = height > SHINY_HEIGHT
  block:Search("LeftHand").Active = chord.hand[note] == "L"
  return block:Get(CanvasGroup)
end

function FallingBlocks:ShowTime(seconds)
  self.belt.Y = -seconds * self.pace
end

-- A note that was missed, or that the track plays, is dim.
function FallingBlocks:SetDim(index, note, isDim)
  self.blocks[index][note].Alpha = isDim and DIM or 1
end

-- The white keys under a hand: at least five, as its fingers lie.
function FallingBlocks:ReachOf(hand, position)
  local whites = self.piano.whites
  local left = self.piano:SpanOf(position.low)
  local _, right = self.piano:SpanOf(position.high)
  left, right = math.floor(left * whites + 0.01), math.ceil(right * whites - 0.01)
  local free = math.max(0, FINGERS - (right - left))
  local outer = position.fingers[position.high]
  local above = math.min(free, hand == "R" and FINGERS - outer or outer - 1)
  return math.max(0, left - free + above) / whites, math.min(whites, right + above) / whites
end

-- Light falls on the keys under each hand.
function FallingBlocks:ShowReach(hand, position)
  local light = self.node:Search("Light" .. hand)
  light.Active = position ~= nil
  self.reach[hand] = nil
  if position then
    local left, right = self:ReachOf(hand, position)
    local width = (right - left) / (LIT_TO - LIT_FROM)
    light.AnchorMin, light.AnchorMax = { left - LIT_FROM * width, 0 }, { left + (1 - LIT_FROM) * width, 1 }
    self.reach[hand] = { left, right }
  end
  for index, line in ipairs(self.lines) do
    local place = index / self.piano.whites
    local isLit = false
    for _, reach in pairs(self.reach) do
      isLit = isLit or (place > reach[1] - 0.001 and place < reach[2] + 0.001)
    end
    line.Active = isLit
  end
end

-- A hit throws up sparks over its key.
function FallingBlocks:Spark(midi, color)
  local hit = self.hits[midi]
  if not hit then
    local left, right = self.piano:SpanOf(midi)
    hit = self.node:Find("Hit"):Clone()
    hit.AnchorMin, hit.AnchorMax = { (left + right) / 2, 0 }, { (left + right) / 2, 0 }
    hit.Active = true
    self.hits[midi] = hit
  end
  hit:Require(Image, "Halo").Color = color .. HALO_STRENGTH
  hit:Get(Particles):Play()
  hit:Find("Flash"):Get(Animator):Play("flash")
end

-- The word for a grade beside a hand, where it hides no block.
function FallingBlocks:Praise(hand, grade)
  local praise = self.node:Find("Praise")
  local left, right = table.unpack(self.reach[hand])
  local pill = praise:Find("Pill")
  local isAtEdge = right > 0.85
  local edge = isAtEdge and left or right
  praise.AnchorMin, praise.AnchorMax = { edge, 0 }, { edge, 0 }
  praise.Active = true
  pill.X = (isAtEdge and -1 or 1) * math.abs(pill.X)
  pill:Require(Text, "Grade").Value = grade
  pill:Get(Animator):Play("flash")
end

return FallingBlocks
