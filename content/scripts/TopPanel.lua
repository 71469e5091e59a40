-- The home screen is compiled code; this is where a content update can add to it.
TopPanel = {}
TopPanel.__index = TopPanel

function TopPanel.new()
  return setmetatable({}, TopPanel)
end

function TopPanel:OnClose() end
