-- The quiz of three silent pictures, of which one shows the sound. In the data that is the first.
local Cards = require "SoundCards"
local NoteLanes = require "NoteLanes"
local Quiz = require "ExerciseQuiz"

local ChoosePicture = { prompt = "996631", replaysRight = true }
ChoosePicture.__index = ChoosePicture

local RIGHT = 1
local RANGES = { line = NoteLanes.range, steps = NoteLanes.sharedSteps }

function ChoosePicture.new(stage, root, play)
  local self = setmetatable({ stage = stage, draw = play.draw, places = {} }, ChoosePicture)
  local layout = root:Find(play.draw == "tiles" and "Rows" or "Columns")
  layout.Active = true
  self.tile = layout:Find("SoundTile")
  self.cards = layout:Find("Cards").Children
  self.tile:Get(Button).OnClick:Add(function() return self.answer or self:Ask() end)
  for choice, card in ipairs(self.cards) do
    self.places[choice] = card.AnchoredPosition
    card:Get(Button).OnClick:Add(function() Quiz.choose(stage, self, choice) end)
  end
  return self
end

function ChoosePicture:Show(item)
  local rangeOf = RANGES[self.draw]
  local options = { draw = self.draw, plain = true, range = rangeOf and rangeOf(item.sounds) or nil }
  self.sounds = item.sounds
  self.pictures = {}
  for choice, place in ipairs(Cards.shuffle(#self.cards)) do
    self.cards[choice].AnchoredPosition = self.places[place]
    self.pictures[choice] = Cards.picture(self.cards[choice]:Find("Picture"), item.sounds[choice], options)
    self:Light(choice, "plain")
  end
  return RIGHT, #self.cards
end

function ChoosePicture:Ask()
  self.stage:Play(self.sounds[RIGHT], Cards.throb(self.tile))
end

function ChoosePicture:Light(choice, state)
  Cards.light(self.cards[choice], state)
end

function ChoosePicture:Replay(choice)
  self.stage:Queue(self.sounds[choice], Cards.follow(self.pictures[choice]))
end

return ChoosePicture
