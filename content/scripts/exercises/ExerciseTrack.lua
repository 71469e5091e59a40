-- The track of an exercise that has a tempo of its own, and the cues that go with it.
local ExerciseTrack = {}
ExerciseTrack.__index = ExerciseTrack

local SONG = 0
local PHASES = { hear = "996624", look = "996625", try = "996626" }
local READY = "996623"
local SECOND_TRY = "996627"

local playing

-- Waits for the download, and returns the path of the plain file. Without it there is no exercise, and its screen closes.
function ExerciseTrack.fetch(stage, play)
  local file
  local loader = stage.transform:GetOrAdd(LessonFileLoader)
  loader.onFailure = function(textId)
    if not MessageBox.Instance.IsShow then
      MessageBox.Tell(textId)
    end
    stage.panel:PopMe()
  end
  loader:Track(play.mp3._id, play.mp3.hash, function(path) file = path end)
  coroutine.yield(function() return file end)
  return file
end

-- The cue that runs at a time, and its index; during the count-in the first.
function ExerciseTrack.cueAt(cues, time)
  local index = 1
  while cues[index + 1] and cues[index + 1].at <= time do
    index = index + 1
  end
  return cues[index], index
end

function ExerciseTrack.isSecondTry(cues, index)
  local before = cues[index - 1]
  return before ~= nil and before["do"] == "try" and before.row == cues[index].row
end

-- What the learner is to do at a time, in a word.
function ExerciseTrack.phaseAt(cues, time)
  local cue, index = ExerciseTrack.cueAt(cues, time)
  return StrRes.GetText(time < cue.at and READY or ExerciseTrack.isSecondTry(cues, index) and SECOND_TRY or PHASES[cue["do"]])
end

function ExerciseTrack.load(stage, play)
  local player = stage.transform:Get(BestLatencyAudioManager)
  player:LoadMusic(ExerciseTrack.fetch(stage, play), nil)
  player:SetPlayBackLuaFunction("require('ExerciseTrack').onEnded()")
  coroutine.yield(function() return player:GetMusicDuration(SONG) > 0 end)
  return setmetatable({ stage = stage, player = player }, ExerciseTrack)
end

function ExerciseTrack.onEnded()
  playing.hasEnded = true
end

function ExerciseTrack:PlayToEnd()
  playing = self
  self:Play()
  self.stage:WaitFor(function() return self.hasEnded end)
end

function ExerciseTrack:Play() self.player:PlayMusic(SONG) end
function ExerciseTrack:Pause() self.player:PauseMusic(SONG) end
function ExerciseTrack:Stop() self.player:StopMusic(SONG) end

-- The second that is being heard.
function ExerciseTrack:Time()
  return self.hasEnded and self.player:GetMusicDuration(SONG) or self.player:GetCurrentPosition(SONG)
end

return ExerciseTrack
