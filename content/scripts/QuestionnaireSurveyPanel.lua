-- One question after the first keyboard video, answered with one of three faces.
QuestionnaireSurveyPanel = require("ScriptPanel").extend()

local FLAG = "questionnaire20211001KeyboardFirstCourseFirstTrainer"
local ANSWERS = 3
local THANKS_SECONDS = 1.2

-- Whoever closes the question has answered it too, with 0.
local function keep(chosen)
  HttpRequest():setUrl("GameServer", "user/addFlagToUser"):setMethod("POST"):enableMask(false)
    :set("userId", LuaInterfaces.GetInstance():getUserId()):set("flagType", FLAG):set("payload", tostring(chosen))
    :mustArrive():send()
  if GlobalData.questionnaire then
    GlobalData.questionnaire.isSubmitted = true
  end
end

function QuestionnaireSurveyPanel:OnOpen()
  for number = 1, ANSWERS do
    self:Bind("Answer" .. number, function() self:Answer(number) end)
  end
  self:Bind("CloseButton", function()
    keep(0)
    CanvasManager.instance:SwitchToMapPanel()
  end)
end

function QuestionnaireSurveyPanel:Answer(chosen)
  keep(chosen)
  for number = 1, ANSWERS do
    local answer = self.transform:Search("Answer" .. number)
    answer:Get(CanvasGroup).Interactable = false
    answer:Get(CanvasGroup):TweenAlpha(number == chosen and 1 or 0.3, 0.2)
  end
  self.transform:Require(Text, "Title").Value = StrRes.GetText("997305")
  self.transform:After(THANKS_SECONDS, function() CanvasManager.instance:SwitchToMapPanel() end)
end
