-- Echo on the frets: played on a guitar or clicked on the neck, both count alike.
local GuitarNeck = require "GuitarNeck"
local StaffPracticePanel = require "StaffPracticePanel"

GuitarPerformPanel = require("EchoStage").extend()

function GuitarPerformPanel:Prepare(play)
  local neck, permission = GuitarNeck.new(self.transform:Search("Neck"), play.frets), nil
  LuaInterfaces.GetInstance():GetRecordPermission(function(answer) permission = answer end)
  coroutine.yield(function() return permission ~= nil end)

  if permission == PermissionUtils.SUCCESS then
    self.session = StaffPracticePanel.new(Instrument.Guitar)
    self.session.onKeys = function(midis) self.waiter:Hear(midis) end
    self.session:Open()
    self.session:Play()
  else
    self.advice = StrRes.GetText("996653")
  end
  self:SetBoard(neck, self.session)
end

function GuitarPerformPanel:OnEnd()
  if self.session then
    self.session:Close()
  end
end
