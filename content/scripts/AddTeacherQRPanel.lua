-- The teacher's chat id, as a code to scan and as a text to copy.
AddTeacherQRPanel = require("ScriptPanel").extend()

local CODE_PIXELS = 512
local COPIED_SECONDS = 1.5

function AddTeacherQRPanel:OnOpen()
  local id = LuaInterfaces.GetInstance():getWechat()
  self.transform:Require(Text, "ChatId").Value = id
  self.transform:Require(RawImage, "Code").Texture = QRCodeTools.GenerateQRImageWithIcon(id, CODE_PIXELS, CODE_PIXELS, nil)
  self:Bind("Copy", function() self:Copy(id) end)
  self:Bind("CloseButton", function() self.panel:PopMe() end)
end

function AddTeacherQRPanel:Copy(id)
  local label = self.transform:Require(Text, "Copy/Text")
  PlatformCommunication.GetInstance():Copy2ClipBoard(id)
  label.Value = StrRes.GetText("000002")
  if self.timer then
    self.timer:Stop()
  end
  self.timer = self.transform:After(COPIED_SECONDS, function() label.Value = StrRes.GetText("990045") end)
end
