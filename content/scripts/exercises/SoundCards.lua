-- Tiles that sound and cards that show a sound: what the games of choosing and the slides are made of.
local NoteLanes = require "NoteLanes"
local TapRow = require "TapRow"

local SoundCards = {}

local RIM_COLORS = { plain = "#FFFFFF00", right = "#57D5C8", wrong = "#F47880", chosen = "#F3C641" }

-- Draws a sound in place of what the parent showed: tiles for a rhythm, else lanes or the staff.
function SoundCards.picture(parent, sound, options)
  parent:DestroyChildren()
  return (sound.notes[1][3] and NoteLanes or TapRow).new(parent, sound, options)
end

-- A listener for `ExerciseStage:Queue` that runs the ball over a picture.
function SoundCards.follow(picture)
  return function(beat) picture:SetBeat(beat) end
end

-- One that makes a tile throb while its sound plays, and passes the beat on.
function SoundCards.throb(tile, onBeat)
  return function(beat)
    tile:SetScale(beat and 1 + 0.07 * (1 - beat % 1) or 1)
    if onBeat then
      onBeat(beat)
    end
  end
end

function SoundCards.light(card, state)
  card:Get(Image).OutlineColor = RIM_COLORS[state]
  card:Find("Tick").Active = state == "right"
end

-- The tile follows the pointer, is told where it was let go, and returns to its place.
function SoundCards.drag(tile, onDrop)
  local listener = tile:GetOrAdd(LuaEventListener)
  local home = tile.AnchoredPosition
  listener.onBeginDrag:AddListener(function()
    tile:KillTweens()
    tile:MoveToFront()
  end)
  listener.onDrag:AddListener(function(event) tile.Position = tile.Position + event.WorldDelta end)
  listener.onEndDrag:AddListener(function(event)
    onDrop(event.WorldPosition)
    tile:TweenAnchored(home, 0.25):Ease("OutBack")
  end)
end

-- The numbers from 1 to `count` in an order of chance.
function SoundCards.shuffle(count)
  local order = {}
  for number = 1, count do
    table.insert(order, math.random(number), number)
  end
  return order
end

-- Where the n-th of some things stands, if they are centred.
function SoundCards.spread(index, count, spacing)
  return (index - (count + 1) / 2) * spacing
end

return SoundCards
