-- Measures the time from the speaker back to the microphone, then lets the learner check and adjust it by eye and ear. Where
-- the microphone can't hear the speaker, that is all there is.
LatencyMeasurePanel = require("ScriptPanel").extend()

local UNMEASURED = -1
local STEP_MS = 10
local LONGEST_MS = 600
local BEATS_PER_MINUTE = 60
local BOUNCE_HEIGHT = 300

local open, leaveLesson

local function bridge()
  return PlatformCommunication.GetInstance()
end

-- Opens it over a lesson that a script runs. Whoever goes back leaves that too.
function LatencyMeasurePanel.OpenOver(leave)
  leaveLesson = leave
  LuaInterfaces.GetInstance():pushPanel("LatencyMeasurePanel")
end

function LatencyMeasurePanel:OnOpen()
  open = self
  self.leaveLesson = leaveLesson
  leaveLesson = nil
  self.texts = Json.Decode(DetectStr.GetDelectStr())
  self:SetText("Headphones/Text", StrRes.GetText("994047"))
  self:SetText("Volume/Text", self.texts.tip_check)
  self:Bind("BackButton", function() self:Leave() end)
  self:Bind("Main", function() self.state.main[2](self) end)
  self:Bind("Second", function() self.state.second[2](self) end)
  self:Bind("Less", function() self:Show(self.latency - STEP_MS) end)
  self:Bind("More", function() self:Show(self.latency + STEP_MS) end)
  bridge():RegisterAudioOutPutReceiver()
  self:Begin()
end

-- Begins anew when other devices are plugged in, too: what is on the screen belongs to those before.
function LatencyMeasurePanel:Begin()
  self:StopSounds()
  local hasSpeaker = bridge():HasSpeaker()
  if not hasSpeaker or bridge():CanMeasureLatency() then
    self:Offer(hasSpeaker)
  else
    self:AdjustByEar(StrRes.GetText("994050"), self:AdviceOnBall(), { self.texts.tip_pass, self.Skip })
  end
end

function LatencyMeasurePanel:OnClose()
  open = nil
  self:StopSounds()
  bridge():UnregisterAudioOutPutReceiver()
end

function LatencyMeasurePanel:SetText(path, text)
  self.transform:Require(Text, path).Value = text
end

function LatencyMeasurePanel:SetProgress(share)
  self.transform:Require(Image, "Progress").FillAmount = share
end

-- A state has a heading, advice, and for each of the two buttons its label and what it does.
function LatencyMeasurePanel:Enter(state)
  self.state = state
  self:SetText("Heading", state.heading)
  self:SetText("Advice", state.advice)
  self:SetText("Main/Text", state.main[1])
  self:SetText("Second/Text", state.second[1])
  for name, shown in pairs({ Steps = false, Listening = false, Adjust = true, Bounce = true }) do
    self.transform:Search(name).Active = shown == (state.isChecking == true)
  end
  self.transform:Require(Button, "Main").Interactable = not (state.isMeasuring or state.lacksSpeaker)
end

function LatencyMeasurePanel:Offer(hasSpeaker)
  self:SetProgress(0)
  self:Enter({
    heading = StrRes.GetText(hasSpeaker and "994042" or "994061"),
    advice = StrRes.GetText(hasSpeaker and "994043" or "994062"), lacksSpeaker = not hasSpeaker,
    main = { self.texts.start_test, self.Start }, second = { self.texts.tip_pass, self.Skip },
  })
end

function LatencyMeasurePanel:Start()
  LuaInterfaces.GetInstance():GetRecordPermission(function(answer)
    if open == self then
      (answer == PermissionUtils.SUCCESS and self.Measure or self.Begin)(self)
    end
  end)
end

function LatencyMeasurePanel:Measure()
  self:StopSounds()
  self:SetProgress(0)
  self:Enter({
    heading = self.texts.tip_on_test, advice = StrRes.GetText("994043"), isMeasuring = true,
    main = { self.texts.tip_on_test, self.Start }, second = { self.texts.tip_later, self.Leave },
  })
  bridge():LatencyMeasureStart(true)
end

function LatencyMeasurePanel:Check(milliseconds)
  self:Show(milliseconds)
  bridge():SetLatency(self.latency)
  self:AdjustByEar(self.texts.tip_test_success, self:AdviceOnBall(), { self.texts.tip_again, self.Start })
end

function LatencyMeasurePanel:AdviceOnBall()
  return StrRes.GetText("994046") .. "\n" .. self.texts.latency_tip2
end

-- Begins with what the engine reckons with.
function LatencyMeasurePanel:AdjustByEar(heading, advice, second)
  self:Enter({
    heading = heading, advice = advice, isChecking = true,
    main = { StrRes.GetText("994045"), self.Accept }, second = second,
  })
  self:Show(bridge():GetLatency())

  local ball = self.transform:Search("Ball")
  local function bounce(seconds)
    local phase = seconds * BEATS_PER_MINUTE / 60 % 1
    ball.Y = 4 * BOUNCE_HEIGHT * phase * (1 - phase)
  end
  self.isTicking = true
  bridge():Engo_InitAIPractice(0, "", Instrument.Null, 0, nil, nil, bounce, nil)
  bridge():Engo_AIPracticeInitMetronome(BEATS_PER_MINUTE, 4, 4)
  bridge():Engo_AIPracticeSetMetronomeOn(true)
  bridge():Engo_AIPracticePlay()
end

function LatencyMeasurePanel:Show(milliseconds)
  self.latency = math.max(0, math.min(milliseconds, LONGEST_MS))
  self:SetText("Milliseconds", tostring(self.latency))
  bridge():TryLatency(self.latency)
end

function LatencyMeasurePanel:StopSounds()
  bridge():LatencyMeasureQuit()
  if self.isTicking then
    self.isTicking = false
    bridge():Engo_EndAIPractice()
  end
end

function LatencyMeasurePanel:Accept()
  bridge():SetLatency(self.latency)
  bridge():SendLatencySucceedLog(tostring(self.latency))
  self:Finish()
end

function LatencyMeasurePanel:Skip()
  bridge():SkipLatency()
  self:Finish()
end

function LatencyMeasurePanel:Finish()
  self.panel:PopMe()
  LuaInterfaces.GetInstance():LatencyMeasureFinishToPractice()
end

function LatencyMeasurePanel:Leave()
  local app = LuaInterfaces.GetInstance()
  self.panel:PopMe()
  if self.leaveLesson then
    self.leaveLesson()
  elseif app:checkTopPanelIsPracticePanel() then
    app:LatencyMeasureNoFinishToCourse()
  end
end

-- What the device reports, as texts.
LatencyMeasureManager = {}

function LatencyMeasureManager.OnProcessCallBack(percent)
  if open then
    open:SetProgress(tonumber(percent) / 100)
  end
end

function LatencyMeasureManager.OnLatencyMeasureFinish(milliseconds)
  if not (open and open.state.isMeasuring) then
    return
  elseif tonumber(milliseconds) == UNMEASURED then
    open:AdjustByEar(open.texts.tip_text_failed, StrRes.GetText("994049"), { open.texts.tip_again, open.Start })
  else
    open:Check(tonumber(milliseconds))
  end
end

-- Both come when the devices have changed. A measurement that was under way then ends as failed, which is no news by then.
function LatencyMeasureManager.OnGetBluetoothState(isWireless) end

function LatencyMeasureManager.OnGetWiredState(isHeadphones)
  if open then
    open:Begin()
  end
end

return LatencyMeasurePanel
