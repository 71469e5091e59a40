-- What practice and performance share: a pass through the song that goes on, after a pause, at the current bar.
local SongRun = {}

-- Seconds of the track before the bar, so that its first note can be met.
local RUN_UP = 0.8
-- The engine may say that it stands a hair before the second at which it was told to.
local HAIR = 0.001

function SongRun.Define(isPerformance)
  local class = setmetatable({ isPerformance = isPerformance }, { __index = SongRun })
  class.__index = class

  -- `off` has the hands, "L" or "R", that are left to the track.
  function class.new(lesson, off)
    local run = { lesson = lesson, song = lesson.song, view = lesson.view, session = lesson.session, off = off }
    return setmetatable(run, class)
  end

  return class
end

function SongRun:Resume()
  local chords = self.song.chords
  local first = 1
  local start = 0
  if self.current then
    local bar = chords[self.current].bar
    while chords[first].bar < bar do
      first = first + 1
    end
    start = first > 1 and self.song:StartOf(bar) - RUN_UP * self.session.speed or 0
  end
  if not self.session.isOpen then
    self.session:Open(self.song, self.isPerformance)
  end
  self.current = first
  self.next = first
  self.sounded = first
  self.view:Rewind(first, self.off)
  self.view:ShowTime(start)
  self:Rewind(first)
  self.session:PlayFrom(start)
end

function SongRun:Pause() end

-- The keys of a chord that are the learner's to play.
function SongRun:KeysOf(index)
  local chord = self.song.chords[index]
  local midis = {}
  for note, midi in ipairs(chord.midi) do
    if not self.off[chord.hand[note]] then
      midis[#midis + 1] = midi
    end
  end
  return midis
end

function SongRun:PointAt(index)
  if index ~= self.current and self.song.chords[index] then
    self.current = index
    self.view:PointAt(index)
  end
end

function SongRun:ShowTime(seconds)
  local song = self.song
  self.view:ShowTime(seconds)
  self.lesson:SetProgress(seconds / song.length)
  self.lesson:ShowCount(seconds < song.chords[1].t - HAIR and song:BeatAt(seconds) or nil)
  while song.chords[self.sounded] and seconds >= song.chords[self.sounded].t do
    self.view:LightTrack(self.sounded, self.off, self.session.speed)
    self.sounded = self.sounded + 1
  end
end

return SongRun
