-- What the profile offers beyond its compiled keys: films, invitations, cash-back and the way for those without an instrument.
ProfilePanel = {}
ProfilePanel.__index = ProfilePanel

local BUTTONS = { Guitar = "guitarBtn", Ukulele = "ukuleleBtn", Keyboard = "keyboardBtn", Musicality = "musicalityBtn" }

local app = LuaInterfaces.GetInstance()

function ProfilePanel.new()
  return setmetatable({}, ProfilePanel)
end

function ProfilePanel:OnOpen()
  self:onTap("Recordings", function()
    ResLoader.LoadAndInstantiate("base/prefabs/ui/panels/playrecordpanel", self.transform)
  end)
  self:onTap("Invite", function() app:pushPanel("InvitationForGiftPanel") end)
  -- Elsewhere the settings have no place for a friend's code.
  self.transform:Search("Invite").Active = app:getRegion() == "CN"
  self:onTap("NoInstrument", function() app:pushPanel("NoInstrumentMapPanel") end)
  self:offerCashBack()
end

-- The chosen instrument swings on its cord.
function ProfilePanel:InitTheme()
  local instrument = self.transform:Search(BUTTONS[GlobalData.CurrentInstrument])
  instrument.Rotation = 6
  instrument:TweenRotation(0, 0.8):Ease("OutElastic")
end

function ProfilePanel:OnClose() end

function ProfilePanel:onTap(thing, action)
  self.transform:Require(Button, thing).OnClick:Add(action)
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
