-- What all exercises share: the lesson, the top row, the start card, sounds, the pause, the log and the way to the result.
-- An exercise is `ExerciseStage.extend()` with a `Run`; docs/exercises.md describes the rest.
local Result = require "ExerciseResult"
local LatencyMeasurePanel = require "LatencyMeasurePanel"
local Station = require "LessonManager_Manager"

local ExerciseStage = {}
ExerciseStage.__index = ExerciseStage

local COUNT_FROM = 3
local COUNT_SECONDS = 0.6
local SOUND_GAP = 0.25

function ExerciseStage.extend()
  local class = setmetatable({}, ExerciseStage)
  class.__index = class
  function class.new()
    return setmetatable({ state = "loading", time = 0, sounds = {} }, class)
  end
  return class
end

-- For exercises to fill in. The first two run as coroutines.
function ExerciseStage:Prepare(play) end
function ExerciseStage:Run(play) error("An exercise needs a Run.") end
function ExerciseStage:Update() end
function ExerciseStage:OnPause() end
function ExerciseStage:OnContinue() end
function ExerciseStage:OnEnd() end

-- Life of the panel

function ExerciseStage:OnOpen()
  self.overlay = self.transform:Find("Stage")
  self.speaker = self.overlay:Get(AudioSource)
  AudioManager.Instance:StopMusic()
  self:Bind("BackButton", function() self.panel:PopMe() end)
  self:Bind("PauseButton", function() self:Pause() end)
  self:Bind("Paused", function() self:Continue() end)
  self:Bind("Go", function() self:Start() end)
  local listener = self.overlay:Add(LuaEventListener)
  listener.update = function() self:Step() end
  listener.onApplicationPause = function() self:Pause() end

  local handed = Station.lesson
  Station.lesson = nil
  if handed and handed.panel == self.transform.Name then
    self:Offer(handed)
  else
    self:FetchLesson(function(lesson) self:Offer(lesson) end)
  end
end

-- Asks for any lesson, since the panel was opened by hand.
function ExerciseStage:FetchLesson(onLesson)
  self.panel:SendRequest(function(reply, node)
    local lesson = Json.Decode(reply).payload
    lesson.panel = node.Name
    lesson.payload = lesson.payload[node.Name] or lesson.payload
    onLesson(lesson)
  end)
end

function ExerciseStage:Offer(lesson)
  self.lesson = lesson
  for path, text in pairs({ Title = lesson.name, Name = lesson.name, FirstLine = lesson.left, SecondLine = lesson.right }) do
    self.overlay:Require(Text, path).Value = text
  end
  self.overlay:Find("Start").Active = not self.startsAtOnce
  self.transform:StartCoroutine(function()
    self:MeetSpeaker()
    self:Prepare(lesson.payload)
    self.state = "ready"
    self.overlay:Require(Button, "Go").Interactable = true
    if self.startsAtOnce then
      coroutine.yield(function() return not MessageBox.Instance.IsShow end)
      self:Start()
    end
  end)
end

-- What has a tempo of its own is judged by what the learner hears, so the latency must be known before its track is loaded.
function ExerciseStage:MeetSpeaker()
  self.watch = SpeakerWatch(true)
  self.hasTempo = self.lesson.payload.mp3 ~= nil
  if self.hasTempo and SpeakerWatch.IsSpeakerUnknown then
    LatencyMeasurePanel.OpenOver(function() self.panel:PopMe() end)
    coroutine.yield(function() return not self.isCovered end)
  end
end

function ExerciseStage:Start()
  self.state = "running"
  self.overlay:Find("Start").Active = false
  self.overlay:Find("PauseButton").Active = true
  self.transform:Add(PlayedTime):Count(self.lesson._id, "Practice", function() return self:IsRunning() end)
  LuaInterfaces.GetInstance():SendGameLog(true, self.lesson._id, "", "", function(logId)
    self.logId = logId
    self:CloseLog()
  end)
  self.transform:StartCoroutine(function()
    self:Finish(self:Run(self.lesson.payload))
  end)
end

-- A slide has no result to show, and leads straight on.
function ExerciseStage:Finish(score)
  self:End(score)
  local result = Result.new(self, score)
  if self.lesson.lessonType == "slide" then
    self:Bind("Onward", function() result:Choose(result.OpenNext) end)
    result:Choose(result.OpenNext)
  else
    result:Show()
  end
end

function ExerciseStage:End(score)
  if self.state ~= "over" then
    self.state = "over"
    self.score = score
    self.overlay:Find("PauseButton").Active = false
    self:Hush()
    self:OnEnd()
    self:CloseLog()
  end
end

-- The log's id may arrive after a quick learner has left.
function ExerciseStage:CloseLog()
  if self.state == "over" and self.logId then
    local score = tostring(ScoreRules.Hundredths(self.score) / 100)
    LuaInterfaces.GetInstance():SendGameLog(false, self.lesson._id, self.logId, score, nil)
  end
end

function ExerciseStage:OnClose() self:End(0) end
function ExerciseStage:OnResume() self.isCovered = false end

function ExerciseStage:OnFrozen()
  self.isCovered = true
  self:Pause()
end

function ExerciseStage:OnBoxOpened() self:Pause() end

-- Time and the pause

function ExerciseStage:IsRunning()
  return self.state == "running"
end

function ExerciseStage:Step()
  if self:IsRunning() and self.watch:MustPause(self.hasTempo) then
    self:Pause()
  elseif self:IsRunning() then
    self.time = self.time + Time.DeltaTime
    self:StepSounds()
    self:Update()
  end
end

function ExerciseStage:Wait(seconds)
  self:WaitFor(function() return false end, seconds)
end

-- Returns whether the condition was met in time.
function ExerciseStage:WaitFor(condition, seconds)
  local deadline = self.time + (seconds or math.huge)
  while not self:IsRunning() or not (condition() or self.time >= deadline) do
    coroutine.yield()
  end
  return condition()
end

function ExerciseStage:Pause()
  if self.state == "counting" then
    self.counting:Stop()
    self.overlay:Find("Count").Active = false
  elseif self:IsRunning() then
    self:Rewind()
    self:OnPause()
  else
    return
  end
  self.state = "paused"
  self.overlay:Find("Paused").Active = true
end

-- Pauses until there is a microphone again, unless the learner goes on without one. Returns whether it had to.
function ExerciseStage:MissesMicrophone(goOnWithout)
  if PermissionUtils.HasMicrophone then
    return false
  end
  self:Pause()
  PermissionUtils.AwaitMicrophone(function() self:Continue() end, goOnWithout and function()
    goOnWithout()
    self:Continue()
  end)
  return true
end

function ExerciseStage:Continue()
  if self.hasTempo and SpeakerWatch.IsSpeakerUnknown then
    self.panel:PopMe()
    return Station.open(self.lesson)
  end
  local disc = self.overlay:Find("Count")
  self.state = "counting"
  self.overlay:Find("Paused").Active = false
  disc.Active = true
  self.counting = self.transform:StartCoroutine(function()
    for number = COUNT_FROM, 1, -1 do
      disc:GetBelow(Text).Value = tostring(number)
      disc:Get(AudioSource):Play()
      coroutine.yield(COUNT_SECONDS)
    end
    disc.Active = false
    self.state = "running"
    self:OnContinue()
  end)
end

-- Sounds. They play one after the other; `onBeat` hears of the beat each frame, and of nil at the end.

function ExerciseStage:Queue(sound, onBeat)
  table.insert(self.sounds, { sound = sound, onBeat = onBeat or function() end })
end

function ExerciseStage:Play(sound, onBeat)
  self:Hush()
  self:Queue(sound, onBeat)
end

function ExerciseStage:Hear(sound, onBeat)
  self:Play(sound, onBeat)
  self:WaitForSilence()
end

function ExerciseStage:WaitForSilence()
  self:WaitFor(function() return not self:IsSounding() end)
end

function ExerciseStage:IsSounding()
  return #self.sounds > 0
end

function ExerciseStage:Hush()
  self:Rewind()
  self.sounds = {}
end

-- Silences the current sound, which will start from its beginning.
function ExerciseStage:Rewind()
  local current = self.sounds[1]
  self.speaker:Stop()
  if current and current.began then
    current.began = nil
    current.onBeat(nil)
  end
end

function ExerciseStage:StepSounds()
  local current = self.sounds[1]
  if not current then
    return
  elseif not current.began then
    current.began = self.time
    self.speaker:PlayOneShot(LuaInterfaces.GetInstance():GetAudioClipFromBundle(current.sound.clip))
  end
  local seconds = self.time - current.began
  if seconds < current.sound.seconds + SOUND_GAP then
    current.onBeat(math.min(seconds * current.sound.bpm / 60, current.sound.beats))
  else
    table.remove(self.sounds, 1)
    current.onBeat(nil)
  end
end

-- The top row and the hint

function ExerciseStage:Bind(name, action)
  self.transform:Require(Button, name).OnClick:Add(action)
end

function ExerciseStage:SetProgress(done, total)
  local progress = self.overlay:Find("Progress")
  local fill = progress:Find("Fill")
  progress.Active = true
  progress:GetBelow(Text).Value = done .. "/" .. total
  fill:TweenSize({ math.max(fill.Height, progress.Width * done / total), fill.Height }, 0.3)
end

function ExerciseStage:Say(text)
  local hint = self.overlay:Find("Hint")
  hint.Active = text ~= nil
  hint:GetBelow(Text).Value = text or ""
end

-- Nobody is buzzed at: a mistake gets words alone.
function ExerciseStage:Cheer(isRight)
  self:Say(StrRes.GetText(isRight and "996603" or "996604"))
  if isRight then
    self.overlay:Require(AudioSource, "Cheer"):Play()
    self.overlay:Require(Particles, "Cheer"):Play()
  end
end

return ExerciseStage
