-- Hear a chord and press its name: at one's own pace, or in time with a song.
ChordPanel = require("ExerciseStage").extend()

-- For each mode, its part of the template and its game.
local MODES = {
  name = { "Naming", require "ChordNaming" },
  follow = { "Following", require "ChordFollowing" },
}

function ChordPanel:Prepare(play)
  local name, game = table.unpack(MODES[play.mode])
  local root = self.transform:Find(name)
  root.Active = true
  self.game = game.new(self, root, play)
end

function ChordPanel:Run()
  return self.game:Run()
end

for _, hook in ipairs({ "Update", "OnPause", "OnContinue", "OnEnd" }) do
  ChordPanel[hook] = function(self)
    if self.game and self.game[hook] then
      self.game[hook](self.game)
    end
  end
end
