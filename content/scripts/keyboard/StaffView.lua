-- One line of a song's staff, with a box on the current chord and a mark under those that were judged.
local StaffView = {}
StaffView.__index = StaffView

local GLIDE = 0.1
local POP = 0.2

function StaffView.new(node, song)
  local self = setmetatable({ node = node, cursor = node:Search("Cursor"), marks = node:Search("Marks") }, StaffView)
  self:SetSong(song)
  return self
end

function StaffView:SetSong(song)
  self.song = song
  self.results = {}
  self.index = nil
  self:ShowPage(0)
end

-- Pages count from 0, as in the song's shape.
function StaffView:ShowPage(page)
  self.page = page
  self.node:Require(RawImage, "Picture").Texture = self.song.pages[page + 1]
  self.cursor.Active = false
  self.marks:DestroyChildren()
  for index in pairs(self.results) do
    self:DrawMark(index)
  end
end

function StaffView:MiddleOf(index)
  local place = self.song.shape.chords[index]
  return place.x + place.w / 2
end

-- Turns the page if need be. Without an index the box goes away.
function StaffView:PointAt(index)
  self.index = index
  self.cursor:KillTweens()
  if not index then
    self.cursor.Active = false
    return
  end
  local page = self.song.shape.chords[index].page
  if page ~= self.page then
    self:ShowPage(page)
  end
  if self.cursor.Active then
    self.cursor:TweenX(self:MiddleOf(index), GLIDE)
  else
    self.cursor.X = self:MiddleOf(index)
    self.cursor.Active = true
  end
end

function StaffView:DrawMark(index)
  if self.song.shape.chords[index].page ~= self.page then
    return nil
  end
  local mark = self.node:Find(self.results[index]):Clone(self.marks)
  mark.AnchoredPosition = { self:MiddleOf(index), 0 }
  mark.Active = true
  return mark
end

-- Marks are a "Tick", one for what was "Near" its moment, and a "Dot" for what was missed.
function StaffView:Mark(index, kind)
  self.results[index] = kind
  local mark = self:DrawMark(index)
  if mark then
    mark:SetScale(0.4)
    mark:TweenScale(1, POP):Ease("OutBack")
  end
end

function StaffView:ClearMarksFrom(first)
  for index = first, #self.song.chords do
    self.results[index] = nil
  end
  self:ShowPage(self.page)
end

-- `choose` gets the number of the bar that was clicked, counted from 1.
function StaffView:OfferBars(choose)
  for number, bar in ipairs(self.song.shape.bars) do
    if bar.page == self.page then
      local area = self.node:Find("Bar"):Clone(self.node:Search("Bars"))
      area.Name = "Bar" .. number
      area.X = bar.x
      area.Width = bar.w
      area.Active = true
      area:Get(Button).OnClick:Add(function() choose(number) end)
    end
  end
end

return StaffView
