-- The home screen is compiled code; this is where a content update can add to it.
TopPanel = require("ScriptPanel").extend()

local ALL_MAIL = "base/prefabs/ui/panels/newannouncementpanel"

-- Below the balances: the card leads to the monthly cards, the button to all mails.
function TopPanel:OnOpen()
  self:Bind("MonthCard", function()
    LuaInterfaces.GetInstance():pushPanel("ZevorirGoldPanel")
  end)
  self:Bind("AllMail", function()
    ResLoader.LoadAndInstantiate(ALL_MAIL, self.transform)
  end)
end
