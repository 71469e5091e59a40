-- Echo on the keys: played on a piano or clicked on the screen, both count alike.
local NoteLanes = require "NoteLanes"
local Piano = require "Piano"

KeyboardPanel = require("EchoStage").extend()

-- A lesson names its keys one by one, or as a range such as "C4-C5".
local function keysOf(keys)
  local midis = {}
  if type(keys) == "table" then
    for index, name in ipairs(keys) do
      midis[index] = NoteLanes.midi(name)
    end
  else
    local low, high = keys:match("^(.+)%-(.+)$")
    for midi = NoteLanes.midi(low), NoteLanes.midi(high) do
      table.insert(midis, midi)
    end
  end
  return midis
end

function KeyboardPanel:Prepare(play)
  local keys = keysOf(play.keys)
  local piano = Piano.new(self.transform:Search("Piano"), keys)
  piano:Limit(keys)
  self:SetBoard(piano, Instrument.Keyboard)
end
