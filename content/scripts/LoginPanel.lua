-- The launch screen is compiled code; this is where content can add to it once it is up to date.
LoginPanel = require("ScriptPanel").extend()

function LoginPanel:OnABUpdateFinished() end
