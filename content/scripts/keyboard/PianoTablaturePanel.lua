-- The whole sheet of a keyboard song, to read and to listen to. Nothing is judged.
local EngineSession = require "EngineSession"
local StaffView = require "StaffView"

PianoTablaturePanel = require("ScriptPanel").extend()

local SCROLL_SECONDS = 0.4

local songToShow

function PianoTablaturePanel.Open(song)
  songToShow = song
  LuaInterfaces.GetInstance():pushPanel("PianoTablaturePanel")
end

function PianoTablaturePanel:OnOpen()
  self.session = EngineSession.new(Instrument.Null)
  self.lines = {}
  self.song = songToShow
  songToShow = nil
  self:Bind("BackButton", function() self.panel:PopMe() end)
  if not self.song then
    return
  end
  self.transform:Require(Text, "Title").Value = self.song.record.chineseName
  self.content = self.transform:Search("Content")
  for index in ipairs(self.song.pages) do
    self:AddLine(index - 1)
  end
  self:Bind("Play", function() self:Toggle() end)
  self.transform:Get(LuaEventListener).onApplicationPause = function() self:Pause() end
  self.session.onProgress = function(seconds) self:Follow(self.song:ChordAt(seconds, self.current)) end
  self.session.onEnd = function()
    self:Pause()
    self.session.position = 0
  end
  self.session:Open(self.song)
  self.transform:Add(PlayedTime):Count(self.song.record.id, "Tablature", function() return self.isPlaying == true end)
end

function PianoTablaturePanel:OnClose()
  self.session:Close()
end

function PianoTablaturePanel:AddLine(page)
  local node = self.transform:Find("Line"):Clone(self.content)
  node.Active = true
  self.lines[page] = StaffView.new(node, self.song)
  self.lines[page]:ShowPage(page)
  self.lines[page]:OfferBars(function(bar) self:PlayFrom(self.song:StartOf(bar)) end)
end

function PianoTablaturePanel:Toggle()
  if self.isPlaying then
    self:Pause()
  else
    self:PlayFrom(self.session.position)
  end
end

function PianoTablaturePanel:PlayFrom(seconds)
  self.session:PlayFrom(seconds)
  self:Follow(self.song:ChordAt(seconds))
  self:SetPlaying(true)
end

function PianoTablaturePanel:Pause()
  self.session:Pause()
  self:SetPlaying(false)
end

PianoTablaturePanel.OnFrozen = PianoTablaturePanel.Pause
PianoTablaturePanel.OnBoxOpened = PianoTablaturePanel.Pause

function PianoTablaturePanel:SetPlaying(isPlaying)
  self.isPlaying = isPlaying
  self.transform:Find("Play/Icon").Active = not isPlaying
  self.transform:Find("Play/PauseIcon").Active = isPlaying
end

function PianoTablaturePanel:Follow(index)
  if index == self.current then
    return
  end
  local line = self.lines[self.song.shape.chords[index].page]
  if line ~= self.line then
    if self.line then
      self.line:PointAt(nil)
    end
    self:ScrollTo(line.page)
  end
  self.current = index
  self.line = line
  line:PointAt(index)
end

-- The line that is played stands second from the top, as far as the sheet allows.
function PianoTablaturePanel:ScrollTo(page)
  local furthest = math.max(0, self.content.Height - self.content.Parent.Height)
  local above = self.lines[0].node.Y - self.lines[math.max(page - 1, 0)].node.Y
  self.content:TweenY(math.min(above, furthest), SCROLL_SECONDS)
end

return PianoTablaturePanel
