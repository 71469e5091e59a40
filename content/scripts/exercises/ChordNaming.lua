-- The quiz in which the home chord sounds, and then another one whose name is asked for.
local Cards = require "SoundCards"
local ChordButtons = require "ChordButtons"
local Quiz = require "ExerciseQuiz"

local ChordNaming = { prompt = "996001" }
ChordNaming.__index = ChordNaming

function ChordNaming.new(stage, root, play)
  local self = setmetatable({ stage = stage, play = play, home = root:Search("Home"), tile = root:Search("Asked") }, ChordNaming)
  self.home:Require(Text, "Chord").Value = play.home.notes[1][3]:sub(2, -2)
  self.home:Get(Button).OnClick:Add(function() return self.answer or stage:Play(play.home, Cards.throb(self.home)) end)
  self.tile:Get(Button).OnClick:Add(function() return self.answer or self:Ask() end)
  return self
end

function ChordNaming:Run()
  return Quiz.run(self.stage, self, self.play.items)
end

function ChordNaming:Show(item)
  local names = {}
  self.sounds = {}
  self.right = item.answer
  for index, choice in ipairs(item.choices) do
    names[index] = choice.name
    self.sounds[choice.name] = choice.sound
  end
  self.buttons = ChordButtons.new(self.stage.transform:Find("Keys"), names, function(name)
    Quiz.choose(self.stage, self, name)
  end)
  self.tile:Require(Text, "Chord").Value = "?"
  return item.answer, #names
end

function ChordNaming:Ask()
  self.stage:Play(self.play.home, Cards.throb(self.home))
  self.stage:Queue(self.sounds[self.right], Cards.throb(self.tile))
end

function ChordNaming:Light(name, state)
  self.buttons:Light(name, state)
  self.tile:Require(Text, "Chord").Value = self.right
end

function ChordNaming:Replay(name)
  self.stage:Queue(self.sounds[name], Cards.throb(self.buttons.byName[name]))
end

return ChordNaming
