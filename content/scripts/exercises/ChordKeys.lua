-- The row of keys that bear the names of chords.
local Cards = require "SoundCards"

local ChordKeys = {}
ChordKeys.__index = ChordKeys

local SPRITES = { plain = 0, right = 1, wrong = 2 }
local SPACING = 320

function ChordKeys.new(row, names, onPress)
  local self = setmetatable({ keys = {} }, ChordKeys)
  row:DestroyChildren(1)
  for index, name in ipairs(names) do
    local key = row:Find("Key"):Clone(row)
    key.Name = "Key" .. name
    key.Active = true
    key.X = Cards.spread(index, #names, SPACING)
    key:Require(Text, "Text").Value = name
    key:Add(LuaEventListener).onPointerDown:AddListener(function() onPress(name) end)
    self.keys[name] = key
  end
  return self
end

function ChordKeys:Light(name, state)
  self.keys[name]:Get(ChordOption):SetSprite(SPRITES[state])
end

function ChordKeys:LightOnly(lit)
  for name in pairs(self.keys) do
    self:Light(name, name == lit and "right" or "plain")
  end
end

return ChordKeys
