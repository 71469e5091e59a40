-- What the settings offer beyond their compiled items: the region, the manual and the way to the teacher.
SettingPanel = {}
SettingPanel.__index = SettingPanel

function SettingPanel.new()
  return setmetatable({}, SettingPanel)
end

function SettingPanel:OnOpen()
  self:addEntry("RegionEntry", "_regionSubPanel")
  self:addEntry("ManualEntry", "ManualPage")
  self:onTap("ManualPage/Card/CloseButton", function()
    self.transform:Search("ManualPage").Active = false
  end)
  self:onTap("AskTeacher/Chat", function()
    LuaInterfaces.GetInstance():pushPanel("AddTeacherPanel")
  end)
end

-- Shows a hidden item of the list, whose key opens one of the panel's pages.
function SettingPanel:addEntry(item, page)
  self.transform:Search(item).Active = true
  self:onTap(item .. "/Open", function()
    self.transform:Search(page).Active = true
  end)
end

function SettingPanel:onTap(path, action)
  self.transform:Require(Button, path).OnClick:Add(action)
end
