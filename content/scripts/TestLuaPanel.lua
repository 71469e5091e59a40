-- A bench for developers: lists the script screens, and a click opens one.
TestLuaPanel = require("ScriptPanel").extend()

local PANELS = {
  "NoInstrumentMapPanel", "RhythmPanel", "GuitarPerformPanel", "ChordPanel", "SingPanel", "ReadPanel", "KeyboardPanel",
  "SpecialPanel", "ListenChoosePanel", "LessonManagerPanel", "MusicalityMapPanel", "LatencyMeasurePanel",
  "PianoMusicalNotationPanel", "PianoTablaturePanel", "AddTeacherQRPanel", "PianoTrainerPanel", "QuestionnaireSurveyPanel",
}
local COLUMNS = 3
local GAP = 24

function TestLuaPanel:OnOpen()
  for index, entry in ipairs(self.transform:Find("List"):CopyFirstChild(#PANELS)) do
    local column, row = (index - 1) % COLUMNS, math.floor((index - 1) / COLUMNS)
    entry.AnchoredPosition = { column * (entry.Width + GAP), -row * (entry.Height + GAP) }
    entry:GetBelow(Text).Value = PANELS[index]
    entry:Get(Button).OnClick:Add(function()
      LuaInterfaces.GetInstance():pushPanel(PANELS[index])
    end)
  end
end
