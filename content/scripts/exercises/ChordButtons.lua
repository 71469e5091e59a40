-- The row of buttons that bear the names of chords.
local Cards = require "SoundCards"

local ChordButtons = {}
ChordButtons.__index = ChordButtons

local SPRITES = { plain = 0, right = 1, wrong = 2 }
local SPACING = 320

function ChordButtons.new(row, names, onPress)
  local self = setmetatable({ byName = {} }, ChordButtons)
  row:DestroyChildren(1)
  for index, name in ipairs(names) do
    local button = row:Find("Key"):Clone(row)
    button.Name = "Key" .. name
    button.Active = true
    button.X = Cards.spread(index, #names, SPACING)
    button:Require(Text, "Text").Value = name
    button:Add(LuaEventListener).onPointerDown:AddListener(function() onPress(name) end)
    self.byName[name] = button
  end
  return self
end

function ChordButtons:Light(name, state)
  self.byName[name]:Get(ChordOption):SetSprite(SPRITES[state])
end

function ChordButtons:LightOnly(lit)
  for name in pairs(self.byName) do
    self:Light(name, name == lit and "right" or "plain")
  end
end

return ChordButtons
