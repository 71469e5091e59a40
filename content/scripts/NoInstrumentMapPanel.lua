-- Where a learner without an instrument goes on from here: back to the profile or the board, or to the courses for the ear.
NoInstrumentMapPanel = {}
NoInstrumentMapPanel.__index = NoInstrumentMapPanel

function NoInstrumentMapPanel.new()
  return setmetatable({}, NoInstrumentMapPanel)
end

local function isFromProfile()
  return CanvasManager.instance:Contains("ProfilePanel")
end

function NoInstrumentMapPanel:OnOpen()
  self:onTap("BackButton", function()
    if isFromProfile() then
      self.panel:PopMe()
    else
      LuaInterfaces.GetInstance():switchToCoursePanel()
    end
  end)
  self:onTap("TrainEar/Front", function()
    -- The profile shows the choice, even if the way there fails.
    if isFromProfile() then
      InstrumentSwitcher.SelectInstrumentForLua("Musicality", "")
    end
    LoadMusicalityMapData()
  end)
end

function NoInstrumentMapPanel:onTap(path, action)
  self.transform:Require(Button, path).OnClick:Add(action)
end
