-- The quiz of two sides: a sound in the middle belongs to the left or to the right half of the screen.
local Cards = require "SoundCards"
local Quiz = require "ExerciseQuiz"

local ChooseSide = { prompt = "996630" }
ChooseSide.__index = ChooseSide

local DROP_DISTANCE = 200

function ChooseSide.new(stage, root, play)
  local self = setmetatable({ stage = stage, play = play, tile = root:Search("SoundTile"), card = root:Find("Card") }, ChooseSide)
  self.halves = { L = root:Find("Left"), R = root:Find("Right") }
  for side, text in pairs({ L = stage.lesson.left, R = stage.lesson.right }) do
    local half = self.halves[side]
    half:Require(Text, "Label").Value = text
    half:Get(Button).OnClick:Add(function() Quiz.choose(stage, self, side) end)
    half:Search("Pictures"):Find(play.draw).Active = true
  end
  -- Both lie on the yellow half.
  stage.overlay:Require(Text, "Title").Color = "#1E2452"
  stage.overlay:Require(Image, "Fill").Color = "#FFFFFF"
  self.tile:Get(Button).OnClick:Add(function() return self.answer or self:Ask() end)
  Cards.drag(self.tile, function(place)
    if math.abs(place.X) > DROP_DISTANCE then
      Quiz.choose(stage, self, place.X < 0 and "L" or "R")
    end
  end)
  return self
end

function ChooseSide:Show(item)
  self.item = item
  self.card.Active = false
  self:Light("L", "plain")
  self:Light("R", "plain")
  return item.side, 2
end

function ChooseSide:Ask()
  self.stage:Hush()
  if self.play.home then
    self.stage:Queue(self.play.home)
  end
  self.stage:Queue(self.item.sound, Cards.throb(self.tile))
end

function ChooseSide:Light(side, state)
  Cards.light(self.halves[side]:Find("Disc"), state)
  if state == "right" then
    self:Draw(self.item.sound)
  end
end

function ChooseSide:Draw(sound)
  self.card.Active = true
  self.drawn = sound
  self.picture = Cards.picture(self.card:Find("Picture"), sound, { plain = true })
end

-- The side that was chosen wrongly is heard in its first example.
function ChooseSide:Replay(side)
  local example = self.item
  for _, item in ipairs(self.play.items) do
    example = example.side == side and example or item
  end
  self.stage:Queue(example.sound, Cards.throb(self.halves[side]:Search("Label"), function(beat)
    if self.drawn ~= example.sound then
      self:Draw(example.sound)
    end
    self.picture:SetBeat(beat)
  end))
end

return ChooseSide
