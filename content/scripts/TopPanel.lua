-- The home screen is compiled code; this is where a content update can add to it.
TopPanel = {}
TopPanel.__index = TopPanel

local ALL_MAIL = "base/prefabs/ui/panels/newannouncementpanel"

function TopPanel.new()
  return setmetatable({}, TopPanel)
end

-- Below the balances: the card leads to the monthly cards, the key to all mails.
function TopPanel:OnOpen()
  self.transform:Require(Button, "MonthCard").OnClick:Add(function()
    LuaInterfaces.GetInstance():pushPanel("ZevorirGoldPanel")
  end)
  self.transform:Require(Button, "AllMail").OnClick:Add(function()
    ResLoader.LoadAndInstantiate(ALL_MAIL, self.transform)
  end)
end

function TopPanel:OnClose() end
