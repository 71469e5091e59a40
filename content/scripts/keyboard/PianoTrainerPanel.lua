-- The keyboard's drills: find the key of a note, or play a rhythm back.
local KeyboardLesson = require "KeyboardLesson"
local KeyboardSong = require "KeyboardSong"
local PitchDrill = require "PitchDrill"
local RhythmDrill = require "RhythmDrill"

PianoTrainerPanel = KeyboardLesson.Define("PianoTrainerPanel", LessonType.Game)

function PianoTrainerPanel:Load(loader)
  self.drill = self.lesson.gameType == "pitchTrainer" and PitchDrill or RhythmDrill
  local items = {}
  for index, record in ipairs(self.lesson.payload) do
    local track, figure = self.drill.FilesOf(record)
    items[index] = KeyboardSong.Load(loader, record, track, index == 1 and figure or nil)
  end
  return items
end

function PianoTrainerPanel:IsJudgedInTime()
  return self.drill ~= PitchDrill
end

function PianoTrainerPanel:Begin()
  local first = self.songs[1]
  local headingId, advice, videoId = self.drill.Introduce(first.record)
  self:Prompt({
    heading = StrRes.GetText(headingId), advice = advice, figure = first.figure, figureWidth = first:StaffWidth(),
    main = { "997207", function() self:Start() end },
    second = (videoId or "") ~= "" and { "990043", function() self:PlayVideo(videoId) end } or nil,
  })
end

function PianoTrainerPanel:Start()
  local log = {}
  self.log = log
  LuaInterfaces.GetInstance():SendGameLog(true, self.lesson.id, "", "", function(id)
    log.id = id
    self:CloseLog(log)
  end)
  self:Run(self.drill.new(self, self.songs))
end

-- A log is closed by whichever comes later: its id or the end of its run.
function PianoTrainerPanel:CloseLog(log)
  if log.id and log.score then
    LuaInterfaces.GetInstance():SendGameLog(false, self.lesson.id, log.id, tostring(log.score), nil)
  end
end

function PianoTrainerPanel:LogScore(score)
  if self.log and not self.log.score then
    self.log.score = score
    self:CloseLog(self.log)
  end
end

function PianoTrainerPanel:OnClose()
  self:LogScore(0)
  KeyboardLesson.OnClose(self)
end

-- It stands where the key is described.
function PianoTrainerPanel:Advise(text)
  if text then
    self:SetText("Tip", text)
  end
end

function PianoTrainerPanel:Say(text)
  self:SetText("Caption", text)
end

function PianoTrainerPanel:Finish(score, missReason)
  local hundredths = ScoreRules.Hundredths(score)
  self:LogScore(hundredths / 100)
  self:ShowResult(hundredths / 100, 0, 0, missReason):SetReplayCallBack(function() self:Start() end)
  self.playground:SendGameScoreToServer(hundredths)
end
