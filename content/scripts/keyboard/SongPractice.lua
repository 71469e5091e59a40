-- Practice: each block waits on its key until that key is played, and the music waits with it.
local EngineSession = require "EngineSession"
local SongRun = require "SongRun"

local SongPractice = SongRun.Define(false)

local WRONG_KEYS_FOR_HELP = 3
local SILENCE_FOR_HELP = 8
local HELP_SOUND = 0.8

function SongPractice:Rewind()
  self.waiting = nil
end

function SongPractice:OnProgress(seconds)
  local chord = self.song.chords[self.next]
  if chord and not self.waiting and self.session:IsNear(chord.t) then
    self:WaitFor(self:KeysOf(self.next))
  end
  if not self.waiting then
    return self:ShowTime(seconds)
  end

  -- The music runs on for a moment, or it would stumble at every note that is played in time but not yet recognised.
  self:ShowTime(math.min(seconds, chord.t))
  if not self.waiting.since and self.session:Since(chord.t) > EngineSession.Window then
    self.waiting.since = Time.Time
    self.session:HoldAt(chord.t)
  elseif self.waiting.since and Time.Time - self.waiting.since > SILENCE_FOR_HELP then
    self:Help()
  end
end

function SongPractice:WaitFor(midis)
  self:PointAt(self.next)
  if #midis == 0 then
    self.next = self.next + 1
    return
  end
  self.waiting = { midis = midis, wrong = 0 }
  self.lesson.waiter:Wait(midis, function() self:OnRight() end, function() self:OnWrong() end)
end

-- The next note counts at once: whoever plays ahead takes the music along.
function SongPractice:OnRight()
  local chord = self.song.chords[self.next]
  if not self.session:IsNear(chord.t) then
    self.session:JumpTo(chord.t)
  end
  for note, hand in ipairs(chord.hand) do
    if not self.off[hand] then
      self.view:Hit(self.next, note, self.session.speed)
    end
  end
  self.view.staff:Mark(self.next, "Tick")
  self.lesson.piano:Glow({})
  self.waiting = nil
  self.next = self.next + 1
  self:PointAt(self.next)
  self.session:Play()
  if self.song.chords[self.next] and #self:KeysOf(self.next) > 0 then
    self:WaitFor(self:KeysOf(self.next))
  end
end

function SongPractice:OnWrong()
  self.waiting.wrong = self.waiting.wrong + 1
  if self.waiting.wrong >= WRONG_KEYS_FOR_HELP then
    self:Help()
  end
end

function SongPractice:Help()
  local waiting = self.waiting
  local piano = self.lesson.piano
  waiting.wrong = 0
  waiting.since = waiting.since and Time.Time
  self.lesson.waiter:IgnoreOwnSound()
  for _, midi in ipairs(waiting.midis) do
    piano:Sound(midi, HELP_SOUND)
  end
  self.lesson.waiter:WhenHearing(function() piano:Glow(waiting.midis) end)
end

function SongPractice:OnEnd()
  self.lesson:OfferPerformance("996905", "996906")
end

return SongPractice
