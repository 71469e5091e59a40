-- Where a learner without an instrument goes on from here: back to the profile or the board, or to the courses for the ear.
NoInstrumentMapPanel = {}
NoInstrumentMapPanel.__index = NoInstrumentMapPanel

function NoInstrumentMapPanel.new()
  return setmetatable({}, NoInstrumentMapPanel)
end

function NoInstrumentMapPanel:OnOpen()
  self:onTap("BackButton", function()
    if CanvasManager.instance:Contains("ProfilePanel") then
      self.panel:PopMe()
    else
      LuaInterfaces.GetInstance():switchToCoursePanel()
    end
  end)
  self:onTap("TrainEar/Front", function()
    InstrumentSwitcher.SelectInstrumentForLua("Musicality", "")
    InstrumentSwitcher.SwitchInstrument(false)
  end)
end

function NoInstrumentMapPanel:onTap(path, action)
  self.transform:Require(Button, path).OnClick:Add(action)
end
