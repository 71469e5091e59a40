-- The home screen is compiled code; this is where a content update can add to it.
TopPanel = {}
TopPanel.__index = TopPanel

function TopPanel.new()
  return setmetatable({}, TopPanel)
end

-- The card under the coins leads to the monthly cards.
function TopPanel:OnOpen()
  self.transform:Require(Button, "MonthCard").OnClick:Add(function()
    LuaInterfaces.GetInstance():pushPanel("ZevorirGoldPanel")
  end)
end

function TopPanel:OnClose() end
