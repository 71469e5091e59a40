-- A melody as blocks on lanes or as heads on five lines, with the ball that rides on it. It stands still, or scrolls past a line.
local NoteSign = require "NoteSign"

local NoteLanes = {}
NoteLanes.__index = NoteLanes

local STEPS = { C = 0, D = 1, E = 2, F = 3, G = 4, A = 5, B = 6 }
local SEMITONES = { C = 0, D = 2, E = 4, F = 5, G = 7, A = 9, B = 11 }
local ALTERS = { ["#"] = 1, b = -1, [""] = 0 }
local SYLLABLES = { [0] = "do", "re", "mi", "fa", "sol", "la", "si" }

-- Steps are lines and spaces, counted from C0.
local MIDDLE_C = 28
local LOWEST_LINE = 30
local MIDDLE_LINE = 34
local CLEF_LINE = 32
local HIGHEST_LINE = 38
local STAFF_RANGE = { low = 26, high = 40 }
local FEWEST_LANES = 5
local LANE_HEIGHT = 76
local BLOCK_HEIGHT = 58
local BLOCK_GAP = 8
local SMALLEST_STAFF_STEP = 13
local LARGEST_STAFF_STEP = 24
local STEPS_OF_NOTE = 4

-- The templates of heads and clef are drawn for this distance from a line to a space.
local DRAWN_STEP = 16
local CLEF_WIDTH = 196
local BAR_BEFORE_NOTE = 14
local STEM_LENGTH = 77
-- A staff that stands still is spaced as in print: twice the length takes less than twice the room.
local ROOM_BY_LENGTH = 0.6
local NAMES_WIDTH = 92
local COUNT_INSET = 16
local SINK = 36
local SINK_SECONDS = 0.5

local function parse(pitch)
  local letter, sign, octave = pitch:match("^(%u)([#b]?)(%d)$")
  return letter, ALTERS[sign], tonumber(octave)
end

local function stepOf(pitch)
  local letter, alter, octave = parse(pitch)
  return octave * 7 + STEPS[letter], alter
end

-- A chord brings its pitches along.
local function pitchesOf(note)
  return type(note[4]) == "table" and note[4] or { note[3] }
end

-- The beats on which something begins, each with its distance from the first as a share of the whole.
local function spacing(sound)
  local places = { { 0, 0 } }
  local starts = {}
  for index, note in ipairs(sound.notes) do
    starts[index] = note[1]
  end
  table.insert(starts, sound.beats)
  for _, beat in ipairs(starts) do
    local last = places[#places]
    if beat > last[1] then
      table.insert(places, { beat, last[2] + (beat - last[1]) ^ ROOM_BY_LENGTH })
    end
  end
  local whole = places[#places][2]
  for _, place in ipairs(places) do
    place[2] = place[2] / whole
  end
  return places
end

-- The staff, with clef and metre, shrinks until its quickest notes have room for head and flag.
local function staffStepFor(places, width)
  local smallest = 1
  for index = 2, #places do
    smallest = math.min(smallest, places[index][2] - places[index - 1][2])
  end
  local step = smallest * width / (STEPS_OF_NOTE + smallest * CLEF_WIDTH / DRAWN_STEP)
  return math.max(SMALLEST_STAFF_STEP, math.min(step, LARGEST_STAFF_STEP))
end

function NoteLanes.midi(pitch)
  local letter, alter, octave = parse(pitch)
  return (octave + 1) * 12 + SEMITONES[letter] + alter
end

function NoteLanes.syllable(pitch, tonic)
  return SYLLABLES[(stepOf(pitch) - STEPS[tonic]) % 7]
end

-- What is sung on a note, in the characters of the learner's region.
function NoteLanes.word(note)
  local word = LuaInterfaces.GetInstance():getRegion() ~= "CN" and note[5] or note[4]
  return type(word) == "string" and word or ""
end

-- The lanes that these sounds need; pictures that are compared share them.
function NoteLanes.range(sounds)
  local low, high = math.huge, -math.huge
  for _, sound in ipairs(sounds) do
    for _, note in ipairs(sound.notes) do
      for _, pitch in ipairs(pitchesOf(note)) do
        local step = stepOf(pitch)
        low, high = math.min(low, step), math.max(high, step)
      end
    end
  end
  local spare = math.max(0, FEWEST_LANES - (high - low + 1))
  return { low = low - math.floor(spare / 2), high = high + math.ceil(spare / 2) }
end

-- Lanes for those steps only that some of the sounds have, so that a hole is what one of them lacks.
function NoteLanes.sharedSteps(sounds)
  local range = NoteLanes.range(sounds)
  local heard = {}
  local lanes = {}
  local count = 0
  for _, sound in ipairs(sounds) do
    for _, note in ipairs(sound.notes) do
      heard[stepOf(note[3])] = true
    end
  end
  for step = range.low, range.high do
    if heard[step] then
      count = count + 1
      lanes[step] = count
    end
  end
  return { low = 1, high = count, lanes = lanes }
end

-- Options: `draw` "staff" or "line", `range`, `names` for the syllables of the lanes, `words` on the blocks, `counted` with the
-- beats of a `bar` and the `first` one to have them counted below, `beats` and `beatType` of a staff that isn't in four four, and
-- for scrolling `beatWidth` with `lineX`, the line's distance from the left edge.
function NoteLanes.new(parent, sound, options)
  options = options or {}
  local root = ResLoader.LoadAndInstantiate("base/prefabs/ui/exercise/note-lanes", parent)
  local self = setmetatable({
    root = root, window = root:Find("Window"), content = root:Search("Notes"), ball = root:Find("Ball"),
    notes = sound.notes, options = options, isStaff = options.draw == "staff", blocks = {}, states = {}, sunk = 0, beams = {},
  }, NoteLanes)
  self.range = self.isStaff and STAFF_RANGE or options.range or NoteLanes.range({ sound })
  if options.counted then
    self.range.low = self.range.low - 1
  end
  self.places = self.isStaff and not options.beatWidth and spacing(sound)
  local largest = self.isStaff and LARGEST_STAFF_STEP or LANE_HEIGHT
  if self.places then
    largest = staffStepFor(self.places, root.Width)
  end
  self.pitch = math.min(root.Height / (self.range.high - self.range.low + 1), largest)
  self.scale = self.isStaff and self.pitch / DRAWN_STEP or math.min(1, self.pitch / BLOCK_HEIGHT)
  self.left = self.isStaff and CLEF_WIDTH * self.scale or options.names and NAMES_WIDTH + BLOCK_GAP or 0
  self.beatWidth = options.beatWidth or (root.Width - self.left) / sound.beats
  self.content.X = self.left
  if self.isStaff then
    self:DrawStaff()
    self:DrawBars(sound)
  else
    self:DrawLanes(STEPS[sound.tonic or "C"])
    self:CountBeats(sound)
  end
  for index, note in ipairs(sound.notes) do
    self.blocks[index] = self:DrawNote(note)
  end
  for index = 2, self.isStaff and #sound.notes or 0 do
    self:Join(index - 1, index)
  end
  if options.lineX then
    local line = root:Find("Line")
    line.Active = true
    line.X = options.lineX
    self.window.OffsetMin = { self.left - BLOCK_GAP, self.window.OffsetMin.Y }
    self.window:Add(Mask)
  else
    self.ball:SetScale(math.min(1, math.max(0.6, self.scale)) * 0.7)
  end
  return self
end

function NoteLanes:HeightOf(step, alter)
  local offset = self.isStaff and 0 or (alter or 0) / 2
  local lane = self.range.lanes and self.range.lanes[step] or step
  return (lane + offset - (self.range.low + self.range.high) / 2) * self.pitch
end

-- The distance of a beat from the first.
function NoteLanes:XOf(beat)
  local index = 2
  if not self.places then
    return beat * self.beatWidth
  end
  while self.places[index + 1] and self.places[index][1] < beat do
    index = index + 1
  end
  local from, to = self.places[index - 1], self.places[index]
  local share = from[2] + (beat - from[1]) / (to[1] - from[1]) * (to[2] - from[2])
  return share * (self.root.Width - self.left)
end

function NoteLanes:DrawBars(sound)
  local beats = self.options.beats or 4
  local beatType = self.options.beatType or 4
  local last = sound.notes[#sound.notes]
  for beat = beats * 4 / beatType, sound.beats or last[1] + last[2], beats * 4 / beatType do
    local bar = NoteSign.copy(self.content, "Bar")
    bar.X, bar.Y = self:XOf(beat) - BAR_BEFORE_NOTE * self.scale, self:HeightOf(MIDDLE_LINE)
    bar.Height = self:HeightOf(HIGHEST_LINE) - self:HeightOf(LOWEST_LINE)
  end
  local metre = self.root:Find("Metre")
  metre.Active = true
  metre.X = metre.X * self.scale
  metre.Y = self:HeightOf(MIDDLE_LINE)
  metre:SetScale(self.scale)
  metre:Require(Text, "Beats").Value = tostring(beats)
  metre:Require(Text, "BeatType").Value = tostring(beatType)
end

-- Two eighths of one beat get a beam in place of their flags.
function NoteLanes:Join(first, second)
  local one = self.blocks[first][1]
  local two = self.blocks[second][1]
  local notes = self.notes
  -- Starts that come from a track's seconds are not quite round.
  local start = math.floor(notes[first][1] * 4 + 0.5) / 4
  local following = math.floor(notes[second][1] * 4 + 0.5) / 4
  if notes[first][2] ~= 0.5 or notes[second][2] ~= 0.5 or start % 1 ~= 0 or following ~= start + 0.5 then
    return
  end
  local side = one.Y + two.Y >= 2 * self:HeightOf(MIDDLE_LINE) and -1 or 1
  local height = side * math.max(side * one.Y, side * two.Y) + side * STEM_LENGTH * self.scale
  for _, head in ipairs({ one, two }) do
    local stem = head:Search("Stem")
    local length = side * (height - head.Y) / self.scale
    NoteSign.set(head:Find("Sign"), 0.5, side < 0)
    stem:Find("Flag1").Active = false
    local line = stem:Find("Line")
    line.Height = length
    line.Y = length / 2
  end
  local beam = NoteSign.copy(self.content, "Beam")
  beam.X, beam.Y = one.X + side * NoteSign.STEM_X * self.scale, height
  beam.Width, beam.Height = two.X - one.X, beam.Height * self.scale
  self.beams[first] = beam
  self.beams[second] = beam
end

function NoteLanes:DrawStaff()
  local paper = self.root:Find("Paper")
  local clef = self.root:Find("Clef")
  for step = LOWEST_LINE, HIGHEST_LINE, 2 do
    NoteSign.copy(paper, "StaffLine").Y = self:HeightOf(step)
  end
  clef.Active = true
  clef.Y = self:HeightOf(CLEF_LINE)
  clef:SetScale(self.scale)
end

function NoteLanes:DrawLanes(tonic)
  local paper = self.root:Find("Paper")
  local names = self.root:Find("Names")
  names.Active = self.options.names == true
  names.Height = self.pitch * (self.range.high - self.range.low + 1)
  for step = self.range.low + (self.options.counted and 1 or 0), self.range.high do
    if (step - self.range.low) % 2 == 0 then
      local lane = NoteSign.copy(paper, "Lane")
      lane.Y = self:HeightOf(step)
      lane.Height = self.pitch
    end
    local name = NoteSign.copy(names, "Syllable")
    name.Y = self:HeightOf(step)
    name:Get(Text).Value = SYLLABLES[(step - tonic) % 7]
  end
end

-- The lowest lane is left to the numbers.
function NoteLanes:CountBeats(sound)
  local counted = self.options.counted
  for beat = 0, counted and sound.beats - 0.01 or -1 do
    local number = NoteSign.copy(self.content, "Beat")
    number.X, number.Y = self:XOf(beat) + COUNT_INSET, self:HeightOf(self.range.low)
    number:Get(Text).Value = tostring((beat + counted.first - 1) % counted.bar + 1)
  end
end

-- Returns the objects of a note: one, or those of a chord from the lowest.
function NoteLanes:DrawNote(note)
  local nodes = {}
  for index, pitch in ipairs(pitchesOf(note)) do
    local step, alter = stepOf(pitch)
    local node = self.isStaff and self:DrawHead(note, step, alter) or self:DrawBlock(note)
    node.X, node.Y = node.X + self:XOf(note[1]), self:HeightOf(step, alter)
    node:Require(Text, "Word").Value = self.options.words and NoteLanes.word(note) or ""
    nodes[index] = node
  end
  return nodes
end

function NoteLanes:DrawBlock(note)
  local block = NoteSign.copy(self.content, "Block")
  local height = BLOCK_HEIGHT * self.scale
  block.Size = { math.max(BLOCK_GAP, note[2] * self.beatWidth - BLOCK_GAP * self.scale), height }
  block:Get(Image).Radius = math.min(block.Width, height) / 2
  return block
end

function NoteLanes:DrawHead(note, step, alter)
  local head = NoteSign.copy(self.content, "Head")
  head:SetScale(self.scale)
  NoteSign.set(head:Find("Sign"), note[2], step >= MIDDLE_LINE)
  head:Find("Sharp").Active = alter > 0
  head:Find("Flat").Active = alter < 0
  head:Find("Ledger").Active = step <= MIDDLE_C
  head:Find("Ledger").Y = (MIDDLE_C - step) * DRAWN_STEP
  head:Find("Word").Y = (self.range.low - 1.2 - step) * DRAWN_STEP
  return head
end

function NoteLanes:Paint(index, state)
  for _, node in ipairs(self.blocks[index] or {}) do
    if self.isStaff then
      NoteSign.tint(node:Find("Sign"), NoteSign.COLORS[state][1])
    else
      NoteSign.paint(node, state)
    end
  end
end

-- Without a grade the note is plain again.
function NoteLanes:Mark(index, grade)
  self.states[index] = grade
  self:Paint(index, grade or "plain")
  NoteSign.award(self.blocks[index][1]:Find("Badges"), grade)
  if grade == "Miss" then
    self.ball:TweenValue(1, 0, SINK_SECONDS, function(share) self.sunk = share * SINK end):Ease("InQuad")
  end
end

-- Notes that are only heard stand back.
function NoteLanes:Fade(index)
  self.blocks[index][1]:Add(CanvasGroup).Alpha = 0.6
  if self.beams[index] then
    self.beams[index]:GetOrAdd(CanvasGroup).Alpha = 0.6
  end
end

function NoteLanes:IndexAt(beat)
  local index = self.current and self.notes[self.current][1] <= beat and self.current or 0
  while self.notes[index + 1] and self.notes[index + 1][1] <= beat do
    index = index + 1
  end
  return index > 0 and index or nil
end

-- Nil takes the ball away.
function NoteLanes:SetBeat(beat)
  local index = beat and self:IndexAt(beat)
  if index ~= self.current then
    self:Paint(self.current, self.states[self.current] or "plain")
    self:Paint(index, self.states[index] or "current")
    self.current = index
  end
  self.ball.Active = beat ~= nil
  if not beat then
    return
  end
  local lineX = self.options.lineX
  local nodes = self.blocks[index or 1]
  -- On the staff it would hide the heads, so there it runs above the lines.
  local target = self.isStaff and self:HeightOf(self.range.high + 0.5) or nodes[#nodes].Y
  self.ballY = self.ballY and self.ballY + (target - self.ballY) * math.min(1, 18 * Time.DeltaTime) or target
  self.ball.X, self.ball.Y = lineX or self.left + self:XOf(beat), self.ballY - self.sunk
  if lineX then
    self.content.X = lineX - self.window.OffsetMin.X - beat * self.beatWidth
  end
end

return NoteLanes
