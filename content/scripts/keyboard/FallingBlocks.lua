-- A song's notes as blocks that fall towards their keys, coloured and numbered by finger.
local PlayPianoPanel = require "PlayPianoPanel"

local FallingBlocks = {}
FallingBlocks.__index = FallingBlocks

local EDGES = { "#3F9990", "#1153B7", "#B7921B", "#B73D24", "#8954B7" }
local OCTAVE_LINE = "#FFFFFF33"
local GAP, SIDE_GAP, FULL_HEIGHT = 8, 10, 84
local SLOWEST, FASTEST = 170, 330 -- units a second
local DIM = 0.3

-- Fast enough for the shortest note to have room for its number.
local function paceOf(chords)
  local pace = SLOWEST
  for _, chord in ipairs(chords) do
    pace = math.max(pace, 0.75 * FULL_HEIGHT / chord.d)
  end
  return math.min(pace, FASTEST)
end

function FallingBlocks.new(node, piano, chords)
  local self = setmetatable({ node = node, piano = piano, belt = node:Search("Blocks"), blocks = {} }, FallingBlocks)
  self.pace = paceOf(chords)
  self:DrawLanes()
  for index, chord in ipairs(chords) do
    self.blocks[index] = {}
    for note in ipairs(chord.midi) do
      self.blocks[index][note] = self:AddBlock(chord, note)
    end
  end
  return self
end

function FallingBlocks:DrawLanes()
  local pattern, whites = self.node:Search("Line"), self.piano.whites
  for index = 1, whites - 1 do
    local line = pattern:Clone()
    line.AnchorMin, line.AnchorMax, line.Active = { index / whites, 0 }, { index / whites, 1 }, true
    if index % 7 == 0 then
      line:Get(Image).Color = OCTAVE_LINE
    end
  end
end

function FallingBlocks:AddBlock(chord, note)
  local block, finger = self.node:Find("Window/Block"):Clone(self.belt), chord.finger[note]
  local left, right = self.piano:SpanOf(chord.midi[note])
  local height = chord.d * self.pace - GAP
  block.AnchorMin, block.AnchorMax, block.Active = { left, 0 }, { right, 0 }, true
  block.SizeDelta, block.Y = { -2 * SIDE_GAP, height }, chord.t * self.pace

  local face, number = block:Get(Image), block:Require(Text, "Number")
  face.Color, face.EdgeColor = PlayPianoPanel.FingerColors[finger], EDGES[finger]
  number.Value = tostring(finger)
  number.Node:SetScale(math.min(1, height / FULL_HEIGHT))
  return block:Get(CanvasGroup)
end

function FallingBlocks:ShowTime(seconds)
  self.belt.Y = -seconds * self.pace
end

-- A note that was missed, or that the track plays, is dim.
function FallingBlocks:SetDim(index, note, isDim)
  self.blocks[index][note].Alpha = isDim and DIM or 1
end

-- Brightens the lanes from one key to another: where the hands lie.
function FallingBlocks:ShowReach(low, high)
  local reach = self.node:Search("Reach")
  local left = self.piano:SpanOf(low)
  local _, right = self.piano:SpanOf(high)
  reach.AnchorMin, reach.AnchorMax = { left, 0 }, { right, 1 }
end

return FallingBlocks
