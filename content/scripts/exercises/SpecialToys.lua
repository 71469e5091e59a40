-- The toys of SpecialPanel. Each gets its object, and calls `touch` whenever it is played with.
-- It returns the id of its hint, and perhaps a function for each frame.
local NoteLanes = require "NoteLanes"

local SpecialToys = {}

local TAPS_FOR_TEMPO = 4
local SLOWEST = 40
local FASTEST = 200
-- Beats after a stroke within which a click was meant for that one.
local SAME_STROKE = 1 / 3
local HOP_HEIGHT = 110
local HOP_SECONDS = 0.22
local SEMITONE = 52

local function onPress(node, action)
  node:GetOrAdd(LuaEventListener).onPointerDown:AddListener(action)
end

-- It beats by itself, and takes over the tempo of the last four clicks.
function SpecialToys.heart(stage, toy, play, touch)
  local heart = toy:Find("Heart")
  local taps = {}
  local tempo = play.tempo
  local lastBeat = 0
  local nextBeat = 1
  local function beat()
    heart:Get(AudioSource):Play()
    heart:Get(Animator):Play("beat")
    toy:Require(Text, "Tempo").Value = StrRes.Format("996637", tostring(math.floor(tempo + 0.5)))
    lastBeat = stage.time
    nextBeat = stage.time + 60 / tempo
  end
  onPress(heart, function()
    taps = stage.time - (taps[#taps] or 0) > 60 / SLOWEST and {} or taps
    table.insert(taps, stage.time)
    heart:GetBelow(Particles):Play()
    if #taps >= TAPS_FOR_TEMPO then
      tempo = math.min(FASTEST, 60 * (TAPS_FOR_TEMPO - 1) / (stage.time - taps[#taps - TAPS_FOR_TEMPO + 1]))
      if stage.time - lastBeat < SAME_STROKE * 60 / tempo then
        nextBeat = stage.time + 60 / tempo
      else
        beat()
      end
    end
    touch()
  end)
  return "996634", function()
    if stage.time >= nextBeat and not stage:IsSounding() then
      beat()
    end
  end
end

-- A step sounds when the pointer comes over it or presses it.
function SpecialToys.stairs(stage, toy, play, touch)
  local ball = toy:Find("Ball")
  local names = StrRes.GetText("996638"):gmatch("%S+")
  local steppedAt = -1
  for index, step in ipairs(toy:Find("Steps").Children) do
    local sound = play.steps[index]
    local function tread()
      if stage.time > steppedAt then
        steppedAt = stage.time
        stage:Play(sound, function(beat) step:Get(Image).Color = beat and "#F3C641" or "#FFFFFF" end)
        local from, to = ball.AnchoredPosition, Vector2(step.X, step.Y + step.Height)
        ball:KillTweens()
        ball:TweenValue(0, 1, HOP_SECONDS, function(share)
          ball.AnchoredPosition = from + (to - from) * share + Vector2(0, 4 * HOP_HEIGHT * share * (1 - share))
        end):Linear()
        touch()
      end
    end
    step:Require(Text, "OldName").Value = names()
    step:Require(Text, "Syllable").Value = NoteLanes.syllable(sound.notes[1][3], sound.tonic)
    onPress(step, tread)
    step:Get(LuaEventListener).onPointerEnter:AddListener(tread)
  end
  return "996401"
end

-- Each push of the middle note leads to the next chord; they come in pairs of major and minor.
function SpecialToys.stack(stage, toy, play, touch)
  local discs = toy:Find("Notes").Children
  local current = 1
  local function show()
    local note = play.chords[current].notes[1]
    local root = NoteLanes.midi(note[4][1])
    local isMinor = NoteLanes.midi(note[4][2]) - root == 3
    for index, pitch in ipairs(note[4]) do
      discs[index]:GetBelow(Text).Value = pitch:sub(1, -2)
      discs[index]:TweenY((NoteLanes.midi(pitch) - root) * SEMITONE, 0.25):Ease("OutBack")
    end
    toy:Find("Sun"):TweenScale(isMinor and 0 or 1, 0.3)
    toy:Find("Moon"):TweenScale(isMinor and 1 or 0, 0.3)
    toy:Require(Text, "Chord").Value = note[3]:sub(2, -2)
  end
  onPress(discs[2], function()
    current = current % #play.chords + 1
    show()
    stage:Play(play.chords[current])
    touch()
  end)
  show()
  return "996635"
end

return SpecialToys
