-- The first frets of a guitar, as in a tablature: the thinnest string on top. Its places sound, light up and glow.
local GuitarNeck = {}
GuitarNeck.__index = GuitarNeck

local STRINGS = 6
-- Open strings are played left of the nut, in this share of the width.
local HEAD = 0.16
local PLAIN = "#FFFFFF2E"
local PRESSED = "#FFFFFF99"
local PRESS_SECONDS = 0.2

-- Set `onPress` to hear of clicks.
function GuitarNeck.new(node, frets)
  local self = setmetatable({ node = node, places = {}, speaker = node:Get(AudioSource) }, GuitarNeck)
  for fret = 0, frets do
    local right = HEAD + (1 - HEAD) * fret / frets
    local left = fret == 0 and 0 or right - (1 - HEAD) / frets
    local column = node:Search("Fret"):Clone()
    column.AnchorMin, column.AnchorMax = { left, 0 }, { right, 1 }
    column.Active = true
    column:Require(Text, "Number").Value = tostring(fret)
    for string = 1, STRINGS do
      self:AddPlace(column:Find("Place" .. string), Roll.GetKeynoteMidi(string) + fret, "String" .. string .. "Fret" .. fret)
    end
  end
  return self
end

function GuitarNeck:AddPlace(node, midi, name)
  local place = { midi = midi, dot = node:Require(Image, "Dot"), glow = node:Find("Glow") }
  node.Name = name
  table.insert(self.places, place)
  node:Get(LuaEventListener).onPointerDown:AddListener(function()
    self.speaker.Clip = LuaInterfaces.GetInstance():GetAudioClipFromBundle("guitar_" .. midi .. "_pluck")
    self.speaker:Play()
    self:Paint(place, PRESSED, PRESS_SECONDS)
    if self.onPress then
      self.onPress(midi)
    end
  end)
end

function GuitarNeck:Paint(place, color, seconds)
  place.dot.Node:KillTweens()
  place.dot.Color = color
  place.dot:TweenColor(PLAIN, 0.1):Delay(seconds)
end

function GuitarNeck:Light(midi, color, seconds)
  for _, place in ipairs(self.places) do
    if place.midi == midi then
      self:Paint(place, color, seconds)
    end
  end
end

function GuitarNeck:Glow(midis)
  for _, place in ipairs(self.places) do
    place.glow.Active = place.midi == midis[1]
  end
end

return GuitarNeck
