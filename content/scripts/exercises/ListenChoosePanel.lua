-- Choose by ear: a side, a picture, or the order of a tune's pieces.
local Quiz = require "ExerciseQuiz"

ListenChoosePanel = require("ExerciseStage").extend()

-- For each mode, its part of the template and its view.
local MODES = {
  sides = { "Sides", require "ChooseSide" },
  pick = { "Pick", require "ChoosePicture" },
  order = { "Order", require "ChooseOrder" },
}

function ListenChoosePanel:Prepare(play)
  local name, view = table.unpack(MODES[play.mode])
  local root = self.transform:Find(name)
  root.Active = true
  self.view = view.new(self, root, play)
end

function ListenChoosePanel:Run(play)
  return Quiz.run(self, self.view, play.items)
end
