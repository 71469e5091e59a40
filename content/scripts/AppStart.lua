-- Runs each time the launch screen has brought the content up to date.

require "MusicalityMapPanel"

local CONSENT_KEY = "TXYYB"

local app = LuaInterfaces.GetInstance()

-- The app calls this at each press of the Back key. Panels needn't: the box that it opens tells them by OnBoxOpened.
function OnEscapeKeyDown() end

function ToTopPanel()
  app:switchPanel("TopPanel")
end

function LoadMusicalityMapData()
  MusicalityMapPanel.Enter()
end

function ToNextPanel()
  if GlobalData.IsMusicality then
    LoadMusicalityMapData()
  else
    ToTopPanel()
  end
end

local function askForConsent()
  local page = ResLoader.LoadAndInstantiate("base/prefabs/ui/panels/appstartpushpanel", CanvasManager.instance.mainViews)
  page:Get(AppStartPushPanel):Init(PhoneSystem.Android, function()
    page:Destroy()
  end)
end

if not StoredSettings.HasKey(CONSENT_KEY) and AppStartPushPanel.instance == nil then
  askForConsent()
end
