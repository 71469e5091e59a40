-- Turns a copy of the part "note-sign" into the written note of a length, and holds the colours that graded notes share.
local NoteSign = {
  -- Face and edge.
  COLORS = {
    plain = { "#FFFFFF", "#A9C3D0" },
    current = { "#F3C641", "#CB9418" },
    Perfect = { "#57D5C8", "#0A8F86" },
    Good = { "#57D5C8", "#0A8F86" },
    Miss = { "#8E9BBF", "#5B6183" },
  },
  STEM_X = 16,
}

local DOTTED = { [0.75] = true, [1.5] = true, [3] = true, [6] = true }

function NoteSign.set(sign, beats, isStemDown)
  local stem = sign:Find("Stem")
  sign:Find("Filled").Active = beats < 2
  sign:Find("Hollow").Active = beats >= 2
  sign:Find("Dot").Active = DOTTED[beats] == true
  stem.Active = beats < 4
  stem:Find("Flag1").Active = beats < 1
  stem:Find("Flag2").Active = beats < 0.5
  if isStemDown then
    stem.X = -NoteSign.STEM_X
    stem.Scale = { 1, -1 }
  end
end

function NoteSign.tint(sign, color)
  for _, image in ipairs(sign:GetAllBelow(Image)) do
    image.Color = color
  end
end

function NoteSign.paint(tile, state)
  local image = tile:Get(Image)
  image.Color, image.EdgeColor = table.unpack(NoteSign.COLORS[state])
end

-- Pops up the badge of a grade; `badges` has a child for each grade that earns one.
function NoteSign.award(badges, grade)
  for _, badge in ipairs(badges.Children) do
    badge.Active = badge.Name == grade
  end
  badges:SetScale(0.3)
  badges:TweenScale(1, 0.25):Ease("OutBack")
end

-- A shown copy of a hidden child.
function NoteSign.copy(parent, name)
  local copy = parent:Find(name):Clone(parent)
  copy.Name = name .. "Copy"
  copy.Active = true
  return copy
end

return NoteSign
