-- Where a learner without an instrument goes on from here: back to the profile or the board, or to the courses for the ear.
NoInstrumentMapPanel = require("ScriptPanel").extend()

local function isFromProfile()
  return CanvasManager.instance:Contains("ProfilePanel")
end

function NoInstrumentMapPanel:OnOpen()
  self:Bind("BackButton", function()
    if isFromProfile() then
      self.panel:PopMe()
    else
      LuaInterfaces.GetInstance():switchToCoursePanel()
    end
  end)
  self:Bind("TrainEar/Front", function()
    -- The profile shows the choice, even if the way there fails.
    if isFromProfile() then
      InstrumentSwitcher.SelectInstrumentForLua("Musicality", "")
    end
    LoadMusicalityMapData()
  end)
end
