-- The quiz of pieces that are put in the order of a tune. A choice is their numbers as a text, such as "1121".
local Cards = require "SoundCards"
local NoteLanes = require "NoteLanes"
local Quiz = require "ExerciseQuiz"

local ChooseOrder = { prompt = "996632", shown = "996645" }
ChooseOrder.__index = ChooseOrder

local PIECE_SPACING = 380

function ChooseOrder.new(stage, root, play)
  local self = setmetatable({ stage = stage, draw = play.draw, root = root, tile = root:Find("SoundTile") }, ChooseOrder)
  self.slots = root:Search("Slots").Children
  self.submit = root:Require(Button, "Submit")
  self.tile:Get(Button).OnClick:Add(function() return self.answer or self:Ask() end)
  self.submit.OnClick:Add(function() Quiz.choose(stage, self, table.concat(self.placed)) end)
  for place, slot in ipairs(self.slots) do
    slot:Get(Button).OnClick:Add(function() self:Put(self.held, place) end)
  end
  return self
end

function ChooseOrder:Show(item)
  local tray = self.root:Find("Tray")
  self.item = item
  self.placed = {}
  self.pictures = {}
  self.pieces = {}
  self.held = nil
  self.options = { draw = self.draw, range = NoteLanes.range(item.pieces) }
  self.submit.Interactable = false
  for _, slot in ipairs(self.slots) do
    slot:Find("Card").Active = false
  end
  tray:DestroyChildren()
  for place, piece in ipairs(Cards.shuffle(#item.pieces)) do
    local card = self.root:Find("Piece"):Clone(tray)
    card.Name = "Piece" .. piece
    card.Active = true
    card.AnchoredPosition = { Cards.spread(place, #item.pieces, PIECE_SPACING), 0 }
    self:Offer(card, piece)
  end
  return table.concat(item.form)
end

-- A piece is dragged to a place, or clicked and then the place.
function ChooseOrder:Offer(card, piece)
  local picture = Cards.picture(card:Find("Picture"), self.item.pieces[piece], self.options)
  self.pieces[piece] = card
  card:Get(Button).OnClick:Add(function()
    if not self.answer then
      self:Hold(piece)
      self.stage:Play(self.item.pieces[piece], Cards.follow(picture))
    end
  end)
  Cards.drag(card, function(point)
    for place, slot in ipairs(self.slots) do
      if slot:Contains(point) then
        self:Put(piece, place)
      end
    end
  end)
end

function ChooseOrder:Hold(piece)
  self.held = piece
  for other, card in pairs(self.pieces) do
    Cards.light(card, other == piece and "chosen" or "plain")
  end
end

function ChooseOrder:Put(piece, place)
  if piece and not self.answer then
    self:Fill(piece, place, "plain")
    local isComplete = true
    for each in ipairs(self.slots) do
      isComplete = isComplete and self.placed[each] ~= nil
    end
    self.submit.Interactable = isComplete
  end
end

function ChooseOrder:Fill(piece, place, state)
  local card = self.slots[place]:Find("Card")
  card.Active = true
  self.placed[place] = piece
  self.pictures[place] = Cards.picture(card:Find("Picture"), self.item.pieces[piece], self.options)
  Cards.light(card, state)
end

function ChooseOrder:Ask()
  self.stage:Play(self.item.whole, Cards.throb(self.tile))
end

function ChooseOrder:Worth(answer)
  local right = 0
  for place, piece in ipairs(self.item.form) do
    right = right + (answer:sub(place, place) == tostring(piece) and 1 or 0)
  end
  return right / #self.item.form
end

-- Lays out the right order, and marks the places at which something else lay.
function ChooseOrder:Light(_, state)
  if state == "right" then
    self:Hold(nil)
    for place, piece in ipairs(self.item.form) do
      self:Fill(piece, place, (self.placed[place] or piece) == piece and "right" or "wrong")
    end
    self.submit.Interactable = not self.answer
  end
end

function ChooseOrder:Replay()
  self.stage:Queue(self.item.whole, function(beat)
    for place, piece in ipairs(self.item.form) do
      local length = self.item.pieces[piece].beats
      self.pictures[place]:SetBeat(beat and beat >= 0 and beat < length and beat or nil)
      beat = beat and beat - length
    end
  end)
end

return ChooseOrder
