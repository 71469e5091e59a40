-- What the profile offers beyond its compiled buttons: films, invitations, cash-back and the way for those without an instrument.
ProfilePanel = require("ScriptPanel").extend()

local BUTTONS = { Guitar = "guitarBtn", Ukulele = "ukuleleBtn", Keyboard = "keyboardBtn", Musicality = "musicalityBtn" }

local app = LuaInterfaces.GetInstance()

function ProfilePanel:OnOpen()
  self:Bind("Recordings", function()
    ResLoader.LoadAndInstantiate("base/prefabs/ui/panels/playrecordpanel", self.transform)
  end)
  self:Bind("Invite", function() app:pushPanel("InvitationForGiftPanel") end)
  -- Elsewhere the settings have no place for a friend's code.
  self.transform:Search("Invite").Active = app:getRegion() == "CN"
  self:Bind("NoInstrument", function() app:pushPanel("NoInstrumentMapPanel") end)
  self:offerCashBack()
end

-- The chosen instrument swings on its cord.
function ProfilePanel:InitTheme()
  local instrument = self.transform:Search(BUTTONS[GlobalData.CurrentInstrument])
  instrument.Rotation = 6
  instrument:TweenRotation(0, 0.8):Ease("OutElastic")
end

-- There is nothing to pay out before a friend has come.
function ProfilePanel:offerCashBack()
  HttpRequest():setUrl("GameServer", "/referralCashoutRequest/listLatestOneStatus"):setMethod("GET")
    :set("userId", app:getUserId())
    :setOnResponse(function(reply)
      if not self.transform.IsDestroyed then
        self.transform:Search("recommend_gift").Active = reply.payload.amountInWaiting + reply.payload.amountInReviewing > 0
      end
    end):send()
end
