-- Keeps staff, falling blocks and piano on the same place of a song.
local FallingBlocks = require "FallingBlocks"
local Piano = require "Piano"
local StaffView = require "StaffView"

local SongView = {}
SongView.__index = SongView

-- A key comes up a little before its note ends, so that two equal notes are seen as two.
local HELD_SHARE = 0.85
local TRACK_LIGHT = "#A9A29A"
local WORDS = "#FFFFFF"
local SUNG_WORDS = "#F3C641"

function SongView.new(node, piano, song)
  local words = node:Search("Words")
  if song.words then
    words:Get(LyricStrip):Paint(WORDS, SUNG_WORDS)
    words:Get(LyricStrip):Init(song.words)
    -- The blocks come out from under the words.
    local roll = node:Search("Roll")
    roll:Find("Window").OffsetMax = { 0, words.Y - words.Height - roll.OffsetMax.Y }
  end
  return setmetatable({
    song = song, piano = piano, positions = { L = song:PositionsOf("L"), R = song:PositionsOf("R") }, shown = {},
    staff = StaffView.new(node:Search("Staff"), song),
    blocks = FallingBlocks.new(node:Search("Roll"), piano, song.chords), words = words:Get(LyricStrip),
  }, SongView)
end

-- Wipes all that was shown from that chord on. The notes of a hand that is `off` are dim.
function SongView:Rewind(first, off)
  self.staff:ClearMarksFrom(first)
  for index = first, #self.song.chords do
    for note, hand in ipairs(self.song.chords[index].hand) do
      self.blocks:SetDim(index, note, off[hand])
    end
  end
  self:PointAt(first)
end

function SongView:ShowTime(seconds)
  self.blocks:ShowTime(seconds)
  self.words:ShowTime(seconds)
end

function SongView:PointAt(index)
  self.staff:PointAt(index)
  for hand, positions in pairs(self.positions) do
    local position = positions[index]
    if position ~= self.shown[hand] then
      self.shown[hand] = position
      self.piano:ShowFingers(hand, position and position.fingers or {})
      self.blocks:ShowReach(hand, position)
    end
  end
end

function SongView:Light(index, note, speed, color)
  local chord = self.song.chords[index]
  self.piano:Light(chord.midi[note], color, HELD_SHARE * chord.d / speed)
end

function SongView:Hit(index, note, speed)
  local chord = self.song.chords[index]
  local color = Piano.FingerColors[chord.finger[note]]
  self:Light(index, note, speed, color)
  self.blocks:Spark(chord.midi[note], color)
end

-- Shows the keys that the track plays in the learner's place.
function SongView:LightTrack(index, off, speed)
  for note, hand in ipairs(self.song.chords[index].hand) do
    if off[hand] then
      self:Light(index, note, speed, TRACK_LIGHT)
    end
  end
end

return SongView
