-- Runs each time the launch screen has brought the content up to date.

require "MusicalityMapPanel"

local CONSENT_KEY = "TXYYB"

local app = LuaInterfaces.GetInstance()

-- The quit box opens over whatever is running; the panel on top gets the chance to pause.
function OnEscapeKeyDown()
  local top = CanvasManager.instance:returnTopPanel()
  for _, script in pairs(__LuaPanels or {}) do
    if script.panel == top and script.OnEscapeKeyDown then
      return script:OnEscapeKeyDown()
    end
  end
end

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
