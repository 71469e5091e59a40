-- All songs by initial letter, or by the strokes of the first character, in a book with a thumb index. What a search finds takes the place of the pages.
SongBookIndexPanel = require("ScriptPanel").extend()

local PAGE_HEIGHT = 810
local INITIAL_HEIGHT = 142
local ROW_HEIGHT = 130
local TAB_TOP = -18
local TAB_PITCH = -70
local CHOSEN_TAB_WIDER = 28
local TAB_FACES = { "#80CDF8", "#FFB1AC", "#C2E486", "#FFD9B0", "#C9BDEB" }
local LAST_LETTER_LEFT = "M"
local LAST_STROKES_LEFT = 9
local SHORTEST_SWIPE = 60
local LEAF_SECONDS = 0.35
local TAB_SECONDS = 0.15

local app = LuaInterfaces.GetInstance()

-- Where the book was left in this run, and whose book it was.
local last = {}

function SongBookIndexPanel:OnOpen()
  self.pages = {}
  self.tabs = {}
  self.shown = {}
  self.keyword = ""
  CanvasManager.instance.wishOrCollectionLastPanel = "SongBookIndexPanel"
  local reader = app:getUserId() .. GlobalData.CurrentInstrument
  if last.reader ~= reader then
    last = { reader = reader, page = 1 }
  end
  self.field = self.transform:Require(InputField, "Search")
  self.field.OnValueChanged:Add(function(text) self:Search(text) end)
  self:Bind("BackButton", function() app:switchPanel("SongBookMapPanel") end)
  self:Bind("Albums", function() app:switchPanel("PlayMapPanel") end)
  self:Bind("Previous", function() self:Turn(-2) end)
  self:Bind("Next", function() self:Turn(2) end)
  local book = self.transform:Search("Book")
  book:GetOrAdd(LuaEventListener).onEndDrag:AddListener(function(event) self:Swipe(event) end)
  local wheel = book:GetOrAdd(WheelSteps)
  wheel.Sideways = true
  wheel.OnStep:Add(function(step) self:Turn(2 * step) end)
  self.panel:Need(self:SongRequest(""), function(reply)
    self.songs = reply.payload.practices
    self:Bring(self:Compose(self.songs, true))
    self:MakeTabs()
    self:Open(last.page, last.initial)
  end)
end

function SongBookIndexPanel:SongRequest(keyword)
  return HttpRequest():setUrl("GameServer", "practice/search"):setMethod("GET")
    :set("userId", app:getUserId()):set("keyword", keyword)
end

-- Only the reply to what is in the field now counts.
function SongBookIndexPanel:Search(text)
  local keyword = text:gsub("　", " "):match("^%s*(.-)%s*$")
  self.keyword = keyword
  if keyword == "" then
    self:Bring(self:Compose(self.songs or {}, true))
    self:Open(last.page, last.initial)
    return
  end
  self:SongRequest(keyword):setOnResponse(function(reply)
    if not self.transform.IsDestroyed and keyword == self.keyword then
      self:Bring(self:Compose(reply.payload.practices, false))
      self:Open(1)
    end
  end):send()
end

-- Spreads songs over pages. An initial never stands alone at the foot of one.
function SongBookIndexPanel:Compose(songs, withInitials)
  local pages = {}
  local page
  local room = 0
  local initial
  for _, song in ipairs(songs) do
    local isFirst = withInitials and song.initial ~= initial
    local needed = ROW_HEIGHT + (isFirst and INITIAL_HEIGHT or 0)
    if room < needed then
      page = {}
      room = PAGE_HEIGHT
      pages[#pages + 1] = page
    end
    if isFirst then
      initial = song.initial
      page[#page + 1] = { initial = initial }
    end
    page[#page + 1] = { song = song }
    room = room - needed
  end
  return pages
end

function SongBookIndexPanel:Bring(pages)
  self.pages = pages
  self.transform:Search("Nothing").Active = #pages == 0 and self.songs ~= nil
end

function SongBookIndexPanel:MakeTabs()
  local counts = { Left = 0, Right = 0 }
  for number, page in ipairs(self.pages) do
    for _, entry in ipairs(page) do
      if entry.initial then
        self:MakeTab(entry.initial, number, counts)
      end
    end
  end
end

function SongBookIndexPanel:MakeTab(initial, page, counts)
  local isEarly = initial <= LAST_LETTER_LEFT
  if tonumber(self.songs[1].initial) then
    -- By strokes, the letters of foreign titles come last.
    isEarly = (tonumber(initial) or math.huge) <= LAST_STROKES_LEFT
  end
  local side = isEarly and "Left" or "Right"
  local tab = self.transform:Search(side .. "Tab"):Clone()
  tab.Y = TAB_TOP + counts[side] * TAB_PITCH
  tab.Active = true
  tab:Require(Text, "Letter").Value = initial
  tab:Get(Button).OnClick:Add(function()
    self.field.Text = ""
    self:Open(page, initial)
  end)
  self.tabs[initial] = { node = tab, face = TAB_FACES[counts[side] % #TAB_FACES + 1], width = tab.Width }
  counts[side] = counts[side] + 1
end

function SongBookIndexPanel:Swipe(event)
  local way = event.Position.x - event.PressPosition.x
  if math.abs(way) > SHORTEST_SWIPE then
    self:Turn(way < 0 and 2 or -2)
  end
end

function SongBookIndexPanel:Turn(by)
  if self.pages[self.page + by] then
    self:Open(self.page + by)
  end
end

-- Opens the book where that page is seen, on the left or on the right.
function SongBookIndexPanel:Open(page, initial)
  local before = self.page
  page = math.max(1, math.min(page, #self.pages))
  self.page = page - (page - 1) % 2
  initial = initial or self:InitialOf(self.pages[self.page])
  if initial then
    last.page = self.page
    last.initial = initial
  end
  self:EndLeaf()
  local old = self.shown
  self.shown = { Left = self.pages[self.page] or {}, Right = self.pages[self.page + 1] or {} }
  if before and before ~= self.page and self.keyword == "" then
    self:TurnLeaf(old, before < self.page and "Right" or "Left")
  else
    self:ShowPages()
  end
  self.transform:Search("Previous").Active = self.page > 1
  self.transform:Search("Next").Active = self.page + 2 <= #self.pages
  self:MarkTab(initial)
end

function SongBookIndexPanel:ShowPages()
  self:Fill("LeftPage", self.shown.Left)
  self:Fill("RightPage", self.shown.Right)
end

-- However far the book jumps, one leaf rises from that side and comes down on the other.
function SongBookIndexPanel:TurnLeaf(old, side)
  local other = side == "Right" and "Left" or "Right"
  local rising = self.transform:Search(side .. "Leaf")
  local falling = self.transform:Search(other .. "Leaf")
  self:Fill(side .. "Leaf/Page", old[side])
  self:Fill(side .. "Page", self.shown[side])
  self:Fill(other .. "Leaf/Page", self.shown[other])
  self.leaves = { rising, falling }
  rising.Active = true
  rising.Scale = { 1, 1 }
  rising:TweenScale(0, LEAF_SECONDS / 2, "X"):Ease("InSine"):OnComplete(function()
    rising.Active = false
    falling.Active = true
    falling.Scale = { 0, 1 }
    falling:TweenScale(1, LEAF_SECONDS / 2, "X"):Ease("OutSine"):OnComplete(function()
      self:EndLeaf()
      self:Fill(other .. "Page", self.shown[other])
    end)
  end)
end

function SongBookIndexPanel:EndLeaf()
  for _, leaf in ipairs(self.leaves or {}) do
    leaf:KillTweens()
    leaf.Active = false
  end
  self.leaves = nil
end

function SongBookIndexPanel:Fill(name, entries)
  local page = self.transform:Search(name)
  page:DestroyChildren()
  local y = 0
  for _, entry in ipairs(entries) do
    local part = self.transform:Search(entry.song and "Row" or "Initial"):Clone(page)
    part.Y = -y
    part.Active = true
    y = y + part.Height
    if entry.song then
      part:Get(SongIndexItem):Init(entry.song)
    else
      part:Require(Text, "Letter").Value = tonumber(entry.initial) and StrRes.Format("994312", entry.initial) or entry.initial
    end
  end
end

-- The letter of a page's first song; a search has none.
function SongBookIndexPanel:InitialOf(page)
  local first = page and page[1]
  if first and self.keyword == "" then
    return first.initial or first.song.initial
  end
end

function SongBookIndexPanel:MarkTab(initial)
  for letter, tab in pairs(self.tabs) do
    local isChosen = letter == initial
    tab.node:TweenSize({ tab.width + (isChosen and CHOSEN_TAB_WIDER or 0), tab.node.Height }, TAB_SECONDS)
    tab.node:Get(Image).Color = isChosen and "#1E2452" or tab.face
    tab.node:Require(Text, "Letter").Color = isChosen and "#FFFFFF" or "#1E2452"
  end
end
