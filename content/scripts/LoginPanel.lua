-- The launch screen is compiled code; this is where content can add to it once it is up to date.
LoginPanel = {}
LoginPanel.__index = LoginPanel

function LoginPanel.new()
  return setmetatable({}, LoginPanel)
end

function LoginPanel:OnABUpdateFinished() end

function LoginPanel:OnClose() end
