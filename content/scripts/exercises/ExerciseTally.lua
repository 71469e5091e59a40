-- Keeps the score of an exercise on a running track: the hits that its tries ask for, and what became of each.
local Judge = require "ExerciseJudge"

-- `KEYS` tells a TapReview the hands apart.
local ExerciseTally = { KEYS = { right = 1, left = 2 } }
ExerciseTally.__index = ExerciseTally

-- No window reaches further than this share of the way to the neighbouring hit.
local REACH = 0.45
local NONE = {}
local WINDOW = Judge.WINDOW / 1000
-- Seconds after a missed hit in which a tap still belongs to it, though it comes too late to count.
local BELATED = 0.25
-- Seconds beside a hit within which a tap was neither late nor early.
local EXACT = 0.05
-- Taps for each hit. With more, one lies wherever a late or early one would.
local MOST_TAPS = 1.25

local function limitWindows(hits)
  local previous = {}
  for _, hit in ipairs(hits) do
    local before = previous[hit.hand]
    if before then
      local reach = REACH * (hit.time - before.time)
      before.closes = math.min(before.closes, before.time + reach)
      hit.opens = math.max(hit.opens, hit.time - reach)
    end
    previous[hit.hand] = hit
  end
end

-- `play.left` holds notes for a second hand. What is sung has a `shortest`: briefer notes are not judged.
function ExerciseTally.new(play, shortest)
  local self = setmetatable({ hits = {}, bars = {}, firstOpen = 1, cuts = 0, taps = 0, quarter = 60 / play.bpm }, ExerciseTally)
  self.isSung = shortest ~= nil
  self.tries = {}
  for _, cue in ipairs(play.cues) do
    if cue["do"] == "try" then
      self:AddTry(cue, play.beats * 4 / play.beatType, { right = cue.notes, left = play.left }, shortest or 0)
    end
  end
  table.sort(self.hits, function(a, b) return a.time < b.time end)
  limitWindows(self.hits)
  return self
end

function ExerciseTally:AddTry(cue, barBeats, hands, shortest)
  local firstBar = #self.bars + 1
  for from = 0, cue.beats - 0.01, barBeats do
    local starts = cue.at + from * self.quarter
    local ends = cue.at + math.min(from + barBeats, cue.beats) * self.quarter
    local place = cue.row .. "/" .. from
    table.insert(self.bars, { place = place, starts = starts, ends = ends, hits = {}, extras = 0 })
    self.tries[place] = (self.tries[place] or 0) + 1
  end
  for hand, notes in pairs(hands) do
    for index, note in ipairs(notes) do
      local time = cue.at + note[1] * self.quarter
      local seconds = note[2] * self.quarter
      if seconds >= shortest then
        local hit = {
          cue = cue, index = index, hand = hand, time = time, seconds = seconds, opens = time - WINDOW, closes = time + WINDOW,
        }
        table.insert(self.hits, hit)
        table.insert(self.bars[firstBar + math.floor(note[1] / barBeats)].hits, hit)
      end
    end
  end
end

function ExerciseTally:BarAt(time)
  for _, bar in ipairs(self.bars) do
    if time >= bar.starts and time < bar.ends then
      return bar
    end
  end
end

-- When somebody tapped whose tap arrived at `time`: at any moment since an earlier one, so as near to a hit as that allows.
function ExerciseTally:MomentOf(since, time, hand)
  for index = self.firstOpen, #self.hits do
    local hit = self.hits[index]
    if not hit.grade and hit.hand == hand and hit.closes >= since then
      return math.max(since, math.min(hit.time, time))
    end
  end
  return time
end

-- Whether the tap belongs to a hit that was missed. Each takes one.
function ExerciseTally:IsBelated(time, hand)
  for _, hit in ipairs(self.hits) do
    local isMissed = hit.hand == hand and (hit.grade or "Miss") == "Miss" and not hit.cameLate
    if isMissed and time > hit.time and time <= hit.time + BELATED then
      hit.cameLate = true
      return true
    end
  end
  return false
end

-- Returns the hit that the tap belongs to, now graded. Without one it is extra, unless it is
-- belated or nothing is asked at that time.
function ExerciseTally:Tap(time, hand)
  hand = hand or "right"
  -- The first of a try may come early.
  self.taps = self.taps + (self:BarAt(time + WINDOW) and 1 or 0)
  for index = self.firstOpen, #self.hits do
    local hit = self.hits[index]
    if hit.time - WINDOW > time then
      break
    elseif not hit.grade and hit.hand == hand and time >= hit.opens and time <= hit.closes then
      hit.grade = Judge.grade((time - hit.time) * 1000)
      hit.isExact = math.abs(time - hit.time) <= EXACT
      return hit
    end
  end
  local bar = time >= self.hits[1].opens and not self:IsBelated(time, hand) and self:BarAt(time)
  if bar then
    bar.extras = bar.extras + 1
  end
end

-- Returns the hits whose time has run out since the last call, now missed.
function ExerciseTally:Overdue(time)
  local missed = NONE
  while self.hits[self.firstOpen] and self.hits[self.firstOpen].closes < time do
    local hit = self.hits[self.firstOpen]
    if not hit.grade then
      hit.grade = "Miss"
      missed = missed == NONE and {} or missed
      table.insert(missed, hit)
    end
    self.firstOpen = self.firstOpen + 1
  end
  return missed
end

function ExerciseTally:HasTooManyTaps()
  return self.taps > MOST_TAPS * #self.hits
end

-- Fills a TapReview, in whose time the track began at `start`. Hits in the very moment are shown as missed too: who has some,
-- and leaves others out or taps plain beats through another rhythm, was neither late nor early.
function ExerciseTally:ShowHits(review, start)
  if self:HasTooManyTaps() then
    return
  end
  review.MostOff = self.quarter / 2
  for _, hit in ipairs(self.hits) do
    local time = (start or 0) + hit.time
    local key = self.KEYS[hit.hand]
    if hit.grade ~= "Perfect" or hit.isExact then
      review:Miss(time, key)
    else
      review:Hit(time, key)
    end
  end
end

-- The first bars that a pause cuts do not count, the others do as they were tapped.
function ExerciseTally:Void(time)
  local bar = self:BarAt(time)
  if bar and not bar.isVoid and self.cuts < Judge.CUTS_LEFT_OUT then
    bar.isVoid = true
    self.cuts = self.cuts + 1
  end
end

function ExerciseTally:ScoreOf(bar)
  local grades = {}
  for index, hit in ipairs(bar.hits) do
    grades[index] = hit.grade or "Miss"
  end
  return Judge.bar(grades, bar.extras, self.isSung and self.tries[bar.place] == 1)
end

-- The mean of the bars, each by its better try. A bar of rests counts only when it was tapped in.
function ExerciseTally:Score()
  local scores = {}
  local indexOf = {}
  for _, bar in ipairs(self.bars) do
    if not bar.isVoid and #bar.hits + bar.extras > 0 then
      local index = indexOf[bar.place] or #scores + 1
      indexOf[bar.place] = index
      scores[index] = math.max(scores[index] or 0, self:ScoreOf(bar))
    end
  end
  return Judge.mean(scores)
end

return ExerciseTally
