-- A rhythm as a row of tiles under the dots of its beats, with the ball that bounces from tile to tile.
local NoteSign = require "NoteSign"

local TapRow = {}
TapRow.__index = TapRow

local FULL_HEIGHT = 430
local PLAIN_HEIGHT = 250
local GAP = 16

-- The ball lands this far inside a tile.
local LANDING = 54
local BALL_Y = 142
local HOP = 130
local DOTS_OF_BEAT = 8
local PLAIN_BALL_Y = 104
local PLAIN_HOP = 24
local PLAIN_BALL_SCALE = 0.55
local NARROW_TILE = 110
local BEAT_COLOR = "#FFFFFF"
local CURRENT_BEAT_COLOR = "#F3C641"

-- Options: `covered` hides the tiles until `Uncover`; `dots` has discs in their place; `plain` leaves out the beats;
-- `pulse` is the length of a counted beat in quarters, and `bar` that of a bar; `hop` is how high the ball jumps.
function TapRow.new(parent, sound, options)
  options = options or {}
  local root = ResLoader.LoadAndInstantiate("base/prefabs/ui/exercise/tap-row", parent)
  local scale = math.min(1, parent.Height / (options.plain and PLAIN_HEIGHT or FULL_HEIGHT))
  root:SetScale(scale)
  root.Width = parent.Width / scale + GAP
  root.Y = options.plain and -16 * scale or -50 * scale
  local self = setmetatable({
    root = root, ball = root:Find("Ball"), notes = sound.notes, beats = sound.beats, options = options,
    beatWidth = root.Width / (options.width or sound.beats), pulse = options.pulse or 1,
    tiles = {}, grades = {}, numbers = {}, isCovered = options.covered,
  }, TapRow)
  self.landing = math.min(LANDING, self.beatWidth / 4)
  self:DrawTiles()
  if options.plain then
    self.ball:SetScale(PLAIN_BALL_SCALE)
  else
    self:DrawBeats()
    self:DrawTrail()
  end
  root:Find("Tiles").Active = not self.isCovered
  return self
end

function TapRow:Place(parent, name, start, length)
  local node = NoteSign.copy(parent, name)
  node.X = start * self.beatWidth
  node.Width = length * self.beatWidth - math.min(GAP, length * self.beatWidth / 8)
  return node
end

function TapRow:DrawTiles()
  local tiles = self.root:Find("Tiles")
  local silentFrom = 0
  for index, note in ipairs(self.notes) do
    local tile
    if self.options.dots then
      tile = NoteSign.copy(tiles, "Disc")
      tile.X = note[1] * self.beatWidth + self.landing
    else
      self:DrawRests(silentFrom, note[1])
      tile = self:Place(tiles, "Tile", note[1], note[2])
      tile:Get(Image).Radius = math.min(44, tile.Width / 3)
      tile:Find("Badges").X = math.min(self.landing, tile.Width / 2)
      tile:Find("Writing"):SetScale(math.min(1, tile.Width / NARROW_TILE))
      NoteSign.set(tile:Search("Sign"), note[2])
    end
    self.tiles[index] = tile
    silentFrom = note[1] + note[2]
  end
  if not self.options.dots then
    self:DrawRests(silentFrom, self.beats)
  end
end

-- One dashed tile for each beat or part of a beat.
function TapRow:DrawRests(from, to)
  while to - from > 0.2 do
    local length = math.min(math.floor(from + 1), to) - from
    local rest = self:Place(self.root:Find("Tiles"), "Rest", from, length)
    rest:Find("Quarter").Active = length == 1
    rest:Find("Eighth").Active = length < 1
    from = from + length
  end
end

function TapRow:DrawBeats()
  for beat = 0, self.beats - 0.01, self.pulse do
    local mark = NoteSign.copy(self.root:Find("Beats"), "Beat")
    local number = mark:GetBelow(Text)
    mark.X = beat * self.beatWidth + self.landing
    number.Value = tostring(beat % (self.options.bar or 4) / self.pulse + 1)
    table.insert(self.numbers, number)
  end
end

-- The beats between which the ball is in the air. Over covered tiles it gives nothing away, and bounces on the beats.
function TapRow:HopAt(beat)
  if self.isCovered then
    local from = math.floor(beat / self.pulse) * self.pulse
    return from, from + self.pulse
  end
  local from = math.min(0, math.floor(beat))
  local index
  for each, note in ipairs(self.notes) do
    if note[1] > beat then
      return from, beat < 0 and from + 1 or note[1], index
    end
    from = note[1]
    index = each
  end
  return from, self.beats, index
end

function TapRow:TileAt(beat)
  return (select(3, self:HopAt(beat)))
end

function TapRow:BallAt(beat)
  local from, to = self:HopAt(beat)
  local share = math.min(1, (beat - from) / (to - from))
  local isPlain = self.options.plain
  local height = (isPlain and PLAIN_HOP or self.options.hop or HOP) * math.min(1, 0.3 + 0.7 * (to - from))
  local floor = isPlain and PLAIN_BALL_Y or BALL_Y
  return math.max(0, beat) * self.beatWidth + self.landing, floor + 4 * height * share * (1 - share)
end

function TapRow:DrawTrail()
  local trail = self.root:Find("Trail")
  trail:DestroyChildren(1)
  for step = 1, self.beats * DOTS_OF_BEAT - 2 do
    local x, y = self:BallAt(step / DOTS_OF_BEAT)
    if y > BALL_Y + 1 then
      NoteSign.copy(trail, "Dot").AnchoredPosition = { x, y - 20 }
    end
  end
end

function TapRow:Uncover()
  self.root:Find("Stamps"):DestroyChildren(2)
  if self.isCovered then
    self.isCovered = false
    self.root:Find("Tiles").Active = true
    self:DrawTrail()
  end
end

-- What a tap leaves behind while the true tiles are covered; and later one that belongs to none of them, where the ball was.
function TapRow:Stamp(beat)
  local stamps = self.root:Find("Stamps")
  beat = math.max(0, math.min(beat, self.beats - 0.25))
  if self.isCovered then
    self:Place(stamps, "Stamp", beat, 0.25)
  else
    NoteSign.copy(stamps, "Extra").X = self:BallAt(beat)
  end
end

-- Without a grade the tile is plain again.
function TapRow:Mark(index, grade)
  self.grades[index] = grade
  NoteSign.paint(self.tiles[index], grade or "plain")
  NoteSign.award(self.tiles[index]:Find("Badges"), grade)
end

function TapRow:Paint(index, state)
  if index then
    NoteSign.paint(self.tiles[index], self.grades[index] or state)
  end
end

-- Before beat 0 the ball bounces on the spot; nil takes it away.
function TapRow:SetBeat(beat)
  self.ball.Active = beat ~= nil
  local index = beat and self:TileAt(beat)
  local count = beat and self.numbers[math.floor(beat / self.pulse) + 1]
  if index ~= self.current then
    self:Paint(self.current, "plain")
    self:Paint(index, "current")
  end
  if count ~= self.count then
    for _, number in ipairs(self.numbers) do
      number.Color = number == count and CURRENT_BEAT_COLOR or BEAT_COLOR
    end
  end
  self.current = index
  self.count = count
  if beat then
    self.ball.X, self.ball.Y = self:BallAt(beat)
  end
end

return TapRow
