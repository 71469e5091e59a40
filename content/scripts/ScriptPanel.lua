-- What script panels begin with: `CounterPanel = require("ScriptPanel").extend()` needs no more than an `OnOpen`.
local ScriptPanel = {}
ScriptPanel.__index = ScriptPanel

function ScriptPanel.extend()
  local class = setmetatable({}, ScriptPanel)
  class.__index = class
  function class.new()
    return setmetatable({}, class)
  end
  return class
end

function ScriptPanel:OnClose() end

function ScriptPanel:Bind(path, action)
  self.transform:Require(Button, path).OnClick:Add(action)
end

return ScriptPanel
