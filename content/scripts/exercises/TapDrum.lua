-- Something to tap on, by pointer or by key. It answers to the press, since a click would come too late.
local TapDrum = {}
TapDrum.__index = TapDrum

function TapDrum.new(node, key, onTap)
  local self = setmetatable({ node = node, key = key, onTap = onTap, strokes = 0 }, TapDrum)
  node.Active = true
  node:Add(LuaEventListener).onPointerDown:AddListener(function() self:Strike() end)
  return self
end

function TapDrum:ReadKey()
  if Input.Current:KeyWentDown(self.key) then
    self:Strike()
  end
end

function TapDrum:Strike()
  local source = self.node:Get(AudioSource)
  self.strokes = self.strokes + 1
  source:PlayOneShot(source.Clip)
  self.node:Get(Animator):Play(self.strokes % 2 == 0 and "left" or "right")
  self.onTap()
end

return TapDrum
