-- What the keyboard's songs and drills share: microphone, latency, loading, pause, result and leaving.
-- A panel adds `Load(loader)`, which returns its songs, and `Begin()`, which hands a run to `Run`. A run offers `Resume`,
-- `Pause` and, where it needs them, `OnProgress(seconds)`, `OnEnd`, `Click(midi)` and `OnKeys(midis)`.
local EngineSession = require "EngineSession"
local KeyboardSong = require "KeyboardSong"
local KeyWaiter = require "KeyWaiter"
local LatencyMeasurePanel = require "LatencyMeasurePanel"
local Piano = require "Piano"

local KeyboardLesson = {}

local COUNT_FROM = 3
local COUNT_SECONDS = 0.6
-- Seconds in which nothing is heard while a key is awaited, after which the learner is told.
local SILENCE = 15
local HEARS_NOTHING = "996913"
local UNREADABLE = "990750"
local GOT_IT = "500101"

local app = LuaInterfaces.GetInstance()

function KeyboardLesson.Define(name, lessonType)
  local class = setmetatable({ name = name, lessonType = lessonType }, { __index = KeyboardLesson })
  class.__index = class

  function class.new()
    class.newest = setmetatable({}, class)
    return class.newest
  end

  function class.RecordPermissionCallback(state)
    class.newest.permission = state
  end

  return class
end

function KeyboardLesson:OnOpen()
  self.playground = PlaygroundManager.Instance
  self.lesson = self.playground:GetLessonData()
  if not (GlobalData.IsKeyboard and self.lesson and self.lesson.lessonType == self.lessonType) then
    return self:Refuse(function() self.panel:PopMe() end)
  end
  AudioManager.Instance:StopMusic()
  self:SetText("Title", self.lesson.chineseName)
  self:Bind("BackButton", self.Leave)
  self:Bind("Paused", self.GoOn)
  self:Bind("Pause", function() (self.isPaused and self.GoOn or self.Pause)(self) end)
  self:Bind("Prompt/Board/Main", function() self.prompt.main[2]() end)
  self:Bind("Prompt/Board/Second", function() self.prompt.second[2]() end)
  self.transform:Get(LuaEventListener).onApplicationPause = function() self:Pause() end
  self.progress = self.transform:Search("Progress/Fill")
  self.transform:StartCoroutine(function() self:Prepare() end)
end

function KeyboardLesson:OnClose()
  self:EndRun()
end

-- The panel on top may need the engine.
function KeyboardLesson:OnFrozen()
  self.isCovered = true
  self:Pause()
  if self.session then
    self.session:Close()
  end
end

function KeyboardLesson:OnResume()
  self.isCovered = false
end

-- Whoever was shown a box goes on by a tap only, also when a microphone is found.
function KeyboardLesson:OnBoxOpened()
  self.waitsForTap = true
  self:Pause()
end

function KeyboardLesson:Bind(path, action)
  self.transform:Require(Button, path).OnClick:Add(function() action(self) end)
end

function KeyboardLesson:SetText(path, text)
  self.transform:Require(Text, path).Value = text
end

function KeyboardLesson:Refuse(leave, textId)
  MessageBox.Instance:Show(true):SetById(textId or UNREADABLE, GOT_IT, "Blue"):SetRightButtonAction(leave)
end

function KeyboardLesson:Prepare()
  local loader = self.transform:Get(LessonFileLoader)
  local screen = self.transform:Require(LoadingImage, "_LoadingImage")
  loader.onFailure = function(textId) self:Refuse(function() self:Leave() end, textId) end
  screen:Init(self.lesson.loadingDescription)
  self.songs = self:Load(loader)

  local hears = self:Request(PermissionUtils.CheckPermission)
    or not self.playground.IsMicrophoneRefused and self:Request(PermissionUtils.AskPermission)
  self.session = EngineSession.new(Instrument.Keyboard)
  self:SetHearing(hears)
  self:MeetSpeaker()
  while screen.Node.Active or self.isCovered or MessageBox.Instance.IsShow do
    screen:SetPercent(self:LoadedShare())
    screen:CheckReady()
    coroutine.yield()
  end
  self:Connect()
  self:Begin()
end

function KeyboardLesson:IsJudgedInTime()
  return true
end

-- Has the delay of an unknown speaker measured first. Returns whether it had to.
function KeyboardLesson:MeetSpeaker()
  local isUnknown = self:IsJudgedInTime() and SpeakerWatch.IsSpeakerUnknown
  if isUnknown then
    LatencyMeasurePanel.OpenOver(function() self:Leave() end)
  end
  return isUnknown
end

function KeyboardLesson:Request(ask)
  self.permission = nil
  ask(self.name, "RecordPermissionCallback", PermissionUtils.Microphone)
  coroutine.yield(function() return self.permission ~= nil end)
  return self.permission == PermissionUtils.SUCCESS
end

function KeyboardLesson:LoadedShare()
  local arrived = 0
  local wanted = 0
  for _, song in ipairs(self.songs) do
    arrived = arrived + song.arrived
    wanted = wanted + song.wanted
  end
  return arrived / wanted
end

function KeyboardLesson:Connect()
  self.transform:Find("Scene").Active = true
  self.transform:Find("Piano").Active = true
  self.piano = Piano.new(self.transform:Search("Piano"), KeyboardSong.KeysOf(self.songs))
  self.waiter = KeyWaiter.new(self.transform, self.session)
  self.speaker = SpeakerWatch(self.lessonType == LessonType.Game)
  local silence = self.transform:Search("Silence")
  self.session.onProgress = function(seconds)
    if self.session.hears and not PermissionUtils.HasMicrophone then
      self:AwaitMicrophone()
    elseif self.session:HasMicrophoneAgain() then
      self:Pause()
      self:GoOn()
    elseif self.speaker:MustPause(self:IsJudgedInTime()) then
      self:Pause()
    else
      self:TellRun("OnProgress", seconds)
      silence.Active = self.waiter.wanted ~= nil and not self.waiter.advice and self.session:HearsNothing(SILENCE)
    end
  end
  self.session.onEnd = function() self:TellRun("OnEnd") end
  self.session.onKeys = function(midis)
    midis = self.waiter:Hear(midis, self.isClipHeard)
    self.piano:ShowHeard(midis)
    self:TellRun("OnKeys", midis)
  end
  self.waiter.onAdvice = function(text) self:Advise(text) end
  self.piano.onPress = function(midi)
    self.waiter:Click(midi)
    self:TellRun("Click", midi)
  end
end

-- Without one every note would be missed.
function KeyboardLesson:AwaitMicrophone()
  self:Pause()
  self.waitsForTap = false
  PermissionUtils.AwaitMicrophone(function()
    if not self.waitsForTap then
      self:GoOn()
    end
  end, function()
    self:SetHearing(false)
    self:GoOn()
  end)
end

function KeyboardLesson:SetHearing(hears)
  self.session:SetHearing(hears)
  self.transform:Search("NoMicrophone").Active = not hears
end

function KeyboardLesson:TellRun(event, value)
  if self.isRunning and self.run[event] then
    self.run[event](self.run, value)
  end
end

function KeyboardLesson:Run(run)
  self:EndRun()
  self.run = run
  self.transform:GetOrAdd(PlayedTime):Count(self.lesson.id, run.isPerformance and "Performance" or "Practice",
    function() return self.isRunning end)
  if not run.current then -- It begins anew.
    self:SetProgress(0)
  end
  if not self:MeetSpeaker() then
    self:Resume()
  end
end

function KeyboardLesson:Resume()
  self.session:RestartSilence()
  self.isRunning = true
  self.isClipHeard = false
  self.run:Resume()
end

function KeyboardLesson:EndRun()
  self:Halt()
  self:SetPaused(false)
  self.transform:Search("Prompt").Active = false
  self.run = nil
  if self.session then
    self.session:Close()
  end
end

function KeyboardLesson:Halt()
  if self.counting then
    self.counting:Stop()
    self.counting = nil
  end
  self:ShowCount(nil)
  self.transform:Search("Silence").Active = false
  if self.isRunning then
    self.isRunning = false
    self.run:Pause()
    self.session:Pause()
    self.waiter:Cancel()
    self.waiter:Advise(nil)
    self.piano:Silence()
  end
end

function KeyboardLesson:SetPaused(isPaused)
  self.isPaused = isPaused
  self.transform:Search("Paused").Active = isPaused
end

function KeyboardLesson:Pause(adviceId)
  if self.run then
    self:Halt()
    self:SetPaused(true)
    self.transform:Search("HearsNothing").Active = adviceId ~= nil or self.session:HearsNothing()
    self:SetText("HearsNothing/Text", StrRes.GetText(adviceId or HEARS_NOTHING))
  end
end

function KeyboardLesson:PlayVideo(id)
  self:Pause()
  HttpRequest():setUrl("GameServer", "staticFile/videoWithProtectedURL"):setMethod("GET")
    :set("staticFileId", id):set("expTime", "30"):enableMask(true)
    :setOnResponse(function(reply)
      if self.transform.ActiveInHierarchy and (self.isPaused or not self.run) then
        self.isClipHeard = true
        app:PlayVideo(reply.payload.protectedUrl, nil)
      end
    end):send()
end

function KeyboardLesson:GoOn()
  if self:MeetSpeaker() then
    return
  end
  self:SetPaused(false)
  self.counting = self.transform:StartCoroutine(function()
    if self.session:HasMicrophoneAgain() then
      self:SetHearing(self:Request(PermissionUtils.AskPermission))
    end
    for number = COUNT_FROM, 1, -1 do
      self:ShowCount(number)
      coroutine.yield(COUNT_SECONDS)
    end
    self:ShowCount(nil)
    self.counting = nil
    self:Resume()
  end)
end

function KeyboardLesson:ShowCount(number)
  if number == self.count then
    return
  end
  local disc = self.transform:Search("Count")
  self.count = number
  disc.Active = number ~= nil
  if number then
    self:SetText("Count/Number", tostring(number))
    disc:SetScale(0.7)
    disc:TweenScale(1, 0.2):Ease("OutBack")
  end
end

function KeyboardLesson:SetProgress(share)
  self.progress.Width = math.min(share, 1) * self.progress.Parent.Width
end

-- A card with `heading`, `advice`, perhaps a `figure` of `figureWidth`, and the buttons `main` and `second`, each a text id
-- and an action.
function KeyboardLesson:Prompt(prompt)
  self:EndRun()
  self.prompt = prompt
  local board = self.transform:Search("Prompt/Board")
  board:Require(Text, "Heading").Value = prompt.heading
  board:Require(Text, "Advice").Value = prompt.advice
  board:Require(RawImage, "Picture").Texture = prompt.figure
  board:Find("Figure").Active = prompt.figure ~= nil
  board:Find("Stars").Active = prompt.figure == nil
  if prompt.figure then
    board:Search("Picture"):SetScale(math.min(1, board:Find("Figure").Width / prompt.figureWidth))
  end
  board:Require(Text, "Main/Text").Value = StrRes.GetText(prompt.main[1])
  board:Find("Second").Active = prompt.second ~= nil
  if prompt.second then
    board:Require(Text, "Second/Text").Value = StrRes.GetText(prompt.second[1])
  end
  board.Parent.Active = true
end

-- The result must be open before the lesson is reported, because it shows the server's reply. A `missReason` is what the run itself
-- knows; without it the engine tells.
function KeyboardLesson:ShowResult(score, pitch, rhythm, missReason)
  self:EndRun()
  local course = self.playground:GetCourseData()
  local isOnPlayMap = self.playground.MapName == MapName.PlayMap
  ScoreFunnel.Begin(isOnPlayMap and "歌曲名" .. self.lesson.name or course.order .. "-" .. self.lesson.order)
  local best = math.max(score, self.playground:GetLessonState().highestScore)
  ScorePanel.Open(score, pitch, rhythm, best, self.lessonType, missReason)
  return ScorePanel.GetInstance()
end

function KeyboardLesson:Leave()
  self:EndRun()
  self.playground:LeaveLesson()
end

return KeyboardLesson
