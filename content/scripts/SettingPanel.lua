-- What the settings offer beyond their compiled items: the region, the manual and the way to the teacher.
SettingPanel = require("ScriptPanel").extend()

local HOW_TO_PLAY = { Guitar = "997513", Ukulele = "997513", Keyboard = "997514", Musicality = "997515" }

function SettingPanel:OnOpen()
  self:addEntry("RegionEntry", "_regionSubPanel")
  self:addEntry("ManualEntry", "ManualPage")
  self.transform:Search("ManualPage"):Require(Text, "Card/Viewport/Page/More").Value =
    StrRes.GetText(HOW_TO_PLAY[GlobalData.CurrentInstrument]) .. "\n\n" .. StrRes.GetText("997512")
  self:Bind("ManualPage/Card/CloseButton", function()
    self.transform:Search("ManualPage").Active = false
  end)
  self:Bind("AskTeacher/Chat", function()
    LuaInterfaces.GetInstance():pushPanel("AddTeacherPanel")
  end)
end

-- Shows a hidden item of the list, whose button opens one of the panel's pages.
function SettingPanel:addEntry(item, page)
  self.transform:Search(item).Active = true
  self:Bind(item .. "/Open", function()
    self.transform:Search(page).Active = true
  end)
end
