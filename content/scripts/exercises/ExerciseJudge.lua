-- Grades and worths of all exercises; `ScoreRules` gives the stars. Nothing here knows a scene.
local ExerciseJudge = {
  WORTH = { Perfect = 1, Good = 0.7, Miss = 0 },
  -- Milliseconds that a hit may lie beside its beat.
  WINDOW = 150,
  -- Beats before a change of chord from which its name counts.
  CHANGE_LEAD = 0.5,
  -- Bars or changes cut by a pause that a run may leave out; with all of them, pausing would undo any mistake.
  CUTS_LEFT_OUT = 2,
}

local PERFECT_WINDOW = 100
-- Beats in which a change can be heard and named.
local CHANGE_ANSWER = 2
local FLAWED_BAR = 0.5
local GUESS_PENALTY = 0.5
-- `ScoreRules.PassMark` lies just above it, which would ask for one answer more.
local PASS = 0.6

function ExerciseJudge.grade(lateMs)
  local beside = math.abs(lateMs)
  return beside <= PERFECT_WINDOW and "Perfect" or beside <= ExerciseJudge.WINDOW and "Good" or "Miss"
end

-- A missed hit or an extra tap makes it another rhythm, however exact the rest was; a melody is still known.
function ExerciseJudge.bar(grades, extras, isMelody)
  local worth = -extras
  local isFlawed = extras > 0
  for _, grade in ipairs(grades) do
    worth = worth + ExerciseJudge.WORTH[grade]
    isFlawed = isFlawed or grade == "Miss"
  end
  return math.max(0, math.min(worth / math.max(1, #grades), isFlawed and not isMelody and FLAWED_BAR or 1))
end

-- Between two answers a wrong one costs something, or blind guessing would pass too often.
function ExerciseJudge.choice(isRight, answers)
  return isRight and 1 or answers == 2 and -GUESS_PENALTY or 0
end

-- How many of some questions with two answers must be answered rightly to pass.
function ExerciseJudge.rightToPass(questions)
  return math.ceil(questions * (PASS + GUESS_PENALTY) / (1 + GUESS_PENALTY))
end

-- What a change of chord is worth that was named `lateBeats` after it, or never when that is nil.
function ExerciseJudge.change(lateBeats, barBeats, wrongNames)
  local late = lateBeats or math.huge
  local grade = late <= CHANGE_ANSWER and "Perfect" or late < barBeats and "Good" or "Miss"
  return math.max(0, ExerciseJudge.WORTH[grade] - GUESS_PENALTY * wrongNames)
end

function ExerciseJudge.mean(worths)
  local sum = 0
  for _, worth in ipairs(worths) do
    sum = sum + worth
  end
  return math.max(0, sum / math.max(1, #worths))
end

return ExerciseJudge
