-- Measures the time from the speaker back to the microphone, then lets the learner check and adjust it by ear.
LatencyMeasurePanel = {}
LatencyMeasurePanel.__index = LatencyMeasurePanel

local UNMEASURED = -1
local STEP_MS, LONGEST_MS = 10, 600
local BEATS_PER_MINUTE = 60
local BOUNCE_HEIGHT = 300
local WARNING, INK = "#C93B3B", "#1E2452"

local open

local function bridge()
  return PlatformCommunication.GetInstance()
end

function LatencyMeasurePanel.new()
  return setmetatable({ headphones = {} }, LatencyMeasurePanel)
end

function LatencyMeasurePanel:OnOpen()
  open = self
  self.texts = Json.Decode(DetectStr.GetDelectStr())
  self:SetText("Unplug/Text", self.texts.tip_disconnect_earphone)
  self:SetText("Volume/Text", self.texts.tip_check)
  self:Bind("BackButton", function() self:Leave() end)
  self:Bind("Main", function() self.state.main[2](self) end)
  self:Bind("Second", function() self.state.second[2](self) end)
  self:Bind("Less", function() self:Adjust(self.latency - STEP_MS) end)
  self:Bind("More", function() self:Adjust(self.latency + STEP_MS) end)
  self:Offer(StrRes.GetText("994042"), StrRes.GetText("994043"), self.texts.start_test)
  bridge():RegisterAudioOutPutReceiver()
end

function LatencyMeasurePanel:OnClose()
  open = nil
  self:StopSounds()
  bridge():UnregisterAudioOutPutReceiver()
end

function LatencyMeasurePanel:Bind(name, action)
  self.transform:Require(Button, name).OnClick:Add(action)
end

function LatencyMeasurePanel:SetText(path, text)
  self.transform:Require(Text, path).Value = text
end

function LatencyMeasurePanel:SetProgress(share)
  self.transform:Require(Image, "Progress").FillAmount = share
end

-- A state has a heading, advice, and for each of the two keys its label and what it does.
function LatencyMeasurePanel:Enter(state)
  self.state = state
  self:SetText("Heading", state.heading)
  self:SetText("Advice", state.advice)
  self:SetText("Main/Text", state.main[1])
  self:SetText("Second/Text", state.second[1])
  for name, shown in pairs({ Steps = false, Listening = false, Adjust = true, Bounce = true }) do
    self.transform:Search(name).Active = shown == (state.isChecking == true)
  end
  self:ShowHeadphones()
end

-- The microphone can't hear clicks that go into headphones.
function LatencyMeasurePanel:ShowHeadphones()
  local plugged = self.headphones.wired or self.headphones.bluetooth
  self.transform:Require(Text, "Unplug/Text").Color = plugged and WARNING or INK
  self.transform:Require(Button, "Main").Interactable = self.state.isChecking or not (plugged or self.state.isMeasuring)
end

function LatencyMeasurePanel:Offer(heading, advice, startLabel)
  self:SetProgress(0)
  self:Enter({
    heading = heading, advice = advice,
    main = { startLabel, self.Start }, second = { self.texts.tip_pass, self.Skip },
  })
end

function LatencyMeasurePanel:Start()
  LuaInterfaces.GetInstance():GetRecordPermission(function(answer)
    if open == self and answer == PermissionUtils.SUCCESS then
      self:Measure()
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
  self:Enter({
    heading = self.texts.tip_test_success, advice = StrRes.GetText("994046") .. "\n" .. self.texts.latency_tip2,
    isChecking = true,
    main = { StrRes.GetText("994045"), self.Accept }, second = { self.texts.tip_again, self.Start },
  })
  self:Adjust(milliseconds)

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

function LatencyMeasurePanel:Adjust(milliseconds)
  self.latency = math.max(0, math.min(milliseconds, LONGEST_MS))
  self:SetText("Milliseconds", tostring(self.latency))
  bridge():SetLatency(self.latency)
end

function LatencyMeasurePanel:StopSounds()
  bridge():LatencyMeasureQuit()
  if self.isTicking then
    self.isTicking = false
    bridge():Engo_EndAIPractice()
  end
end

function LatencyMeasurePanel:Accept()
  bridge():SendLatencySucceedLog(tostring(self.latency))
  self:Finish()
end

-- Without a way past the test, someone who has only headphones could never practise. An earlier result is kept.
function LatencyMeasurePanel:Skip()
  if bridge():checkIsNeedMeasureLatency() then
    bridge():SetLatency(UNMEASURED)
  end
  self:Finish()
end

function LatencyMeasurePanel:Finish()
  self.panel:PopMe()
  LuaInterfaces.GetInstance():LatencyMeasureFinishToPractice()
end

function LatencyMeasurePanel:Leave()
  local app = LuaInterfaces.GetInstance()
  self.panel:PopMe()
  if app:checkTopPanelIsPracticePanel() then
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
  if not open then
    return
  elseif tonumber(milliseconds) == UNMEASURED then
    open:Offer(open.texts.tip_text_failed, open.texts.fail_tip, open.texts.tip_again)
  else
    open:Check(tonumber(milliseconds))
  end
end

local function onHeadphones(kind)
  return function(state)
    if open then
      open.headphones[kind] = state == "1"
      open:ShowHeadphones()
    end
  end
end

LatencyMeasureManager.OnGetBluetoothState = onHeadphones("bluetooth")
LatencyMeasureManager.OnGetWiredState = onHeadphones("wired")
