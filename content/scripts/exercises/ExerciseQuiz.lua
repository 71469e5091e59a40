-- Asks questions by ear, in an order of their own for each run, through a view that has:
--   Show(item) -> the right choice, how many there are     Ask()  plays the question     Replay(choice)  queues its sound
--   Light(choice, "right" | "wrong")                       prompt                        answer  set by the learner's choice
-- and perhaps Worth(answer) for answers that can be partly right, `replaysRight`, and `shown`, what is said with a lit answer.
local Cards = require "SoundCards"
local Judge = require "ExerciseJudge"

local ExerciseQuiz = {}

local PATIENCE = 10
local WORTH_WHEN_SHOWN = 0.5
local CHEER_SECONDS = 0.9
local LONG_SECONDS = 5
local DOUBLE_CLICK = 0.5

-- After one silence the question is repeated, after another the answer is shown. Returns whether it was.
local function awaitAnswer(stage, view, right)
  local silences = 0
  while not view.answer do
    stage:WaitFor(function() return view.answer or not stage:IsSounding() end)
    if not stage:WaitFor(function() return view.answer or stage:IsSounding() end, PATIENCE) then
      silences = silences + 1
      if silences == 1 then
        view:Ask()
      elseif silences == 2 then
        view:Light(right, "right")
        stage:Say(StrRes.GetText(view.shown or "996633"))
      end
    end
  end
  return silences >= 2
end

-- What is long is heard once, and not compared.
local function correct(stage, view, right, chosen)
  view:Light(chosen, "wrong")
  view:Light(right, "right")
  view:Replay(right)
  if stage.sounds[1].sound.seconds < LONG_SECONDS then
    view:Replay(chosen)
    view:Replay(right)
  end
end

-- A tap leads on at once. Neither click of a double one answers the next question.
local function hearOut(stage, view)
  local start = stage.time
  local input = Input.Current
  stage:WaitFor(function()
    return input.WentUp and stage.time > start + DOUBLE_CLICK or not (stage:IsSounding() or input.IsDown)
  end)
  stage:Hush()
  view.opensAt = stage.time + DOUBLE_CLICK
end

-- Each part is mixed by itself, so that a run still goes from easy to hard: questions with as many `choices`, or else each half.
local function mixed(items)
  local parts = {}
  local order = {}
  local middle = math.ceil(#items / 2)
  local before
  for index, item in ipairs(items) do
    local part = item.choices and #item.choices or index > middle
    if part ~= before then
      table.insert(parts, {})
    end
    table.insert(parts[#parts], item)
    before = part
  end
  for _, part in ipairs(parts) do
    for _, place in ipairs(Cards.shuffle(#part)) do
      table.insert(order, part[place])
    end
  end
  return order
end

-- Returns the worth of the answer, whether it was right, and between how many the learner had to choose by ear.
local function ask(stage, view, item)
  view.answer = nil
  local right, count = view:Show(item)
  stage:Say(StrRes.GetText(view.prompt))
  view:Ask()
  local wasShown = awaitAnswer(stage, view, right)
  local isRight = view.answer == right
  local worth = view.Worth and view:Worth(view.answer) or Judge.choice(isRight, count)
  stage:Hush()
  stage:Cheer(isRight)
  if isRight then
    view:Light(right, "right")
    stage:Wait(CHEER_SECONDS)
    if view.replaysRight then
      view:Replay(right)
    end
  else
    correct(stage, view, right, view.answer)
  end
  hearOut(stage, view)
  return wasShown and math.min(worth, WORTH_WHEN_SHOWN) or worth, isRight, not wasShown and count or nil
end

-- Returns the score. What was wrong comes back once at the end, without score.
function ExerciseQuiz.run(stage, view, items)
  local worths = {}
  local mistakes = {}
  local mostAnswers = 0
  for index, item in ipairs(mixed(items)) do
    stage:SetProgress(index, #items)
    local worth, isRight, answers = ask(stage, view, item)
    worths[index] = worth
    mostAnswers = math.max(mostAnswers, answers or math.huge)
    if not isRight then
      table.insert(mistakes, item)
    end
  end
  -- There the score falls with each mistake, so it doesn't say how many were right. Nor does their number say whether it is
  -- enough, if one of them had been shown.
  stage.rightAnswers = mostAnswers == 2 and { #items - #mistakes, Judge.rightToPass(#items) } or nil
  for index, item in ipairs(mistakes) do
    stage:SetProgress(#items + index, #items + #mistakes)
    ask(stage, view, item)
  end
  stage:Say(nil)
  return Judge.mean(worths)
end

-- The first choice counts, and only while the exercise runs.
function ExerciseQuiz.choose(stage, view, choice)
  if stage:IsRunning() and not view.answer and stage.time >= (view.opensAt or 0) then
    view.answer = choice
  end
end

return ExerciseQuiz
