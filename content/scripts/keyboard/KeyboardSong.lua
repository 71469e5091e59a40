-- The files of a keyboard song or drill item: `chords` in seconds, the staff's `pages`, their `shape`, and the `track`.
local KeyboardSong = {}
KeyboardSong.__index = KeyboardSong

local STAFF_MARGIN = 40
local NEXT_KEY = 2 -- semitones

-- Starts to fetch the files that a lesson's record names, and a track, a figure and words if given. The song is whole when
-- `arrived` has reached `wanted`.
function KeyboardSong.Load(loader, record, track, figure, words)
  local song = setmetatable({ record = record, pages = {}, wanted = 0, arrived = 0 }, KeyboardSong)
  local function fetch(kind, file, keep)
    song.wanted = song.wanted + 1
    loader[kind](loader, file._id, file.hash, function(content)
      keep(content)
      song.arrived = song.arrived + 1
    end)
  end

  fetch("Json", record.jsonMIDI, function(notes) song:SetNotes(notes) end)
  fetch("Json", record.jsonShape, function(shape) song.shape = shape end)
  for index, file in ipairs(record.staffPngs) do
    fetch("Picture", file, function(picture) song.pages[index] = picture end)
  end
  if track then
    fetch("Track", track, function(path) song.track = path end)
  end
  if figure and figure._id ~= "" then
    fetch("Picture", figure, function(picture) song.figure = picture end)
  end
  if words then
    fetch("Words", words, function(script) song.words = script end)
  end
  return song
end

function KeyboardSong:SetNotes(notes)
  self.chords = notes.chords
  self.length = notes.length
  self.bpm = notes.bpm
  self.beats = notes.beats
  self.beatType = notes.beatType
  self.beatSeconds = 60 / notes.bpm * 4 / notes.beatType
  self.barSeconds = self.beatSeconds * notes.beats
end

-- Bars count from 1; the first is the count-in.
function KeyboardSong:StartOf(bar)
  return (bar - 1) * self.barSeconds
end

-- The beat of its bar, as a musician counts in, so that an upbeat falls on its own.
function KeyboardSong:BeatAt(seconds)
  return math.floor(seconds / self.beatSeconds) % self.beats + 1
end

-- How much of the last page the staff fills, with its closing line.
function KeyboardSong:StaffWidth()
  local last = self.shape.bars[#self.shape.bars]
  return last.x + last.w + STAFF_MARGIN
end

-- The chord to look at: each gives way to the next when it is half over, so that the eye is ahead of the hand.
function KeyboardSong:ChordAt(seconds, from)
  local index = from or 1
  while index < #self.chords and seconds > self.chords[index].t + self.chords[index].d / 2 do
    index = index + 1
  end
  return index
end

-- Every different key of some songs.
function KeyboardSong.KeysOf(songs)
  local keys = {}
  local isListed = {}
  for _, song in ipairs(songs) do
    for _, chord in ipairs(song.chords) do
      for _, midi in ipairs(chord.midi) do
        if not isListed[midi] then
          keys[#keys + 1] = midi
          isListed[midi] = true
        end
      end
    end
  end
  return keys
end

function KeyboardSong:UsesHand(hand)
  for _, chord in ipairs(self.chords) do
    if table.concat(chord.hand):find(hand) then
      return true
    end
  end
  return false
end

-- The notes of a chord that a hand plays: their keys by finger.
local function keysOf(chord, hand)
  local keys = {}
  for note, midi in ipairs(chord.midi) do
    if chord.hand[note] == hand then
      keys[chord.finger[note]] = midi
    end
  end
  return keys
end

-- Whether two fingers of a hand lie the other way round than their keys. `side` is 1 for the right hand, -1 for the left.
local function isTwisted(finger, midi, other, key, side)
  return (finger - other) * (midi - key) * side < 0
end

-- Whether the thumb passes under a finger, or a finger over the thumb, to the very next key.
local function isCrossing(finger, midi, beside, side)
  for other, key in pairs(beside) do
    if (finger == 1 or other == 1) and math.abs(midi - key) <= NEXT_KEY and isTwisted(finger, midi, other, key, side) then
      return true
    end
  end
  return false
end

-- Adds keys to a position, unless a finger would have to move for them or the hand to be twisted. `beside` are the keys played
-- right before or after them. Returns whether it could.
local function take(position, keys, beside, side)
  for finger, midi in pairs(keys) do
    local mayTwist = isCrossing(finger, midi, beside, side)
    for other, key in pairs(position.keys) do
      if (finger == other) ~= (midi == key) or not mayTwist and isTwisted(finger, midi, other, key, side) then
        return false
      end
    end
  end
  for finger, midi in pairs(keys) do
    position.fingers[midi] = finger
    position.keys[finger] = midi
    position.low, position.high = math.min(position.low, midi), math.max(position.high, midi)
  end
  return true
end

-- For each chord, where a hand lies: `fingers` by key, from `low` to `high`. There is none for a hand that never plays.
-- A position begins with the first note that it fits, and a hand that rests has already moved on.
function KeyboardSong:PositionsOf(hand)
  local positions = {}
  local keys = {}
  local side = hand == "L" and -1 or 1
  local beside = {}
  for index = #self.chords, 1, -1 do
    local position = positions[index + 1]
    keys[index] = keysOf(self.chords[index], hand)
    if next(keys[index]) then
      if not (position and take(position, keys[index], beside, side)) then
        position = { fingers = {}, keys = {}, low = math.huge, high = 0 }
        take(position, keys[index], {}, side)
      end
      beside = keys[index]
    end
    positions[index] = position
  end

  -- The eye is ahead of the hand, so a position also has the notes after it that still fit.
  for index = 2, #self.chords do
    local before = positions[index - 1]
    local ahead = index
    positions[index] = positions[index] or before
    while before ~= positions[index] and keys[ahead] and take(before, keys[ahead], keys[ahead - 1], side) do
      ahead = ahead + 1
    end
  end
  return positions
end

return KeyboardSong
