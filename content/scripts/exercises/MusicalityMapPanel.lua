-- The map of the musicality course: bus stops on a street and wharfs on a river, taking turns.
local CourseServer = require "CourseServer"
local Station = require "LessonManager_Manager"

MusicalityMapPanel = require("ScriptPanel").extend()

local GUIDE_STEP = "flowMusicality"
local VEHICLES = { busStop = "Tram", wharf = "Ferry" }

-- A vehicle waits this far before its station.
local STOPS_SHORT = { busStop = 290, wharf = 400 }
local RIDE_SECONDS = 0.7
local ROAD_SECONDS = 1.2
local NOTICE_SECONDS = 1.6
local PRAISE_AFTER = 2
local ALL_LEARNT = "991911"

local app = LuaInterfaces.GetInstance()
local open, loadedMap

-- Fetches the map first, so that the panel opens with its stations in place. Whoever comes from an instrument keeps it
-- until then.
function MusicalityMapPanel.Enter()
  CourseServer.map(nil, function(map)
    loadedMap = map
    if not GlobalData.IsMusicality then
      InstrumentSwitcher.SelectInstrumentForLua("Musicality", "")
    end
    app:switchPanel("MusicalityMapPanel")
    loadedMap = nil
  end)
end

-- The store calls this too, since it shows the balances itself.
function MusicalityMapPanel.HideWidget()
  if open then
    open.transform:GetBelow(PickCoinWidgetView):Hide()
    open.transform:GetBelow(BiscuitsCoinWidgetView):Hide()
  end
end

function MusicalityMapPanel:OnOpen()
  open = self
  self.isOpen = {}
  self.reached = 0
  self.levels = {}
  self.world = self.transform:Search("World")
  self.stations = self.world:Find("Stations").Children
  self.roads = self.world:Find("Roads").Children
  app:loadMenus(self.transform:Find("Widgets"))
  self:ShowWidgets()
  self:PlayMusic()
  for index, station in ipairs(self.stations) do
    station:Require(Button, "Stop").OnClick:Add(function() self:Choose(index) end)
  end
  self.world:Find("Guide").Active = app:CheckNavigation(GUIDE_STEP)
  CourseServer.levels(self.transform, function(levels)
    self.levels = levels
    self:WriteSigns()
  end)
  if loadedMap then
    self:Show(loadedMap)
  else
    self:Reload()
  end
  self:Reward()
  -- Once this panel stands, the notification that opened the app may lead on.
  self.transform:After(0, function() VeskApplication.instance:CheckWhetherLocateTo() end)
end

function MusicalityMapPanel:OnResume()
  self:ShowWidgets()
  self:PlayMusic()
  self:Reload()
  self:Reward()
end

function MusicalityMapPanel:OnPurchase()
  self:Reload()
end

function MusicalityMapPanel:OnClose()
  open = nil
  AudioManager.Instance:StopMusic()
end

function MusicalityMapPanel:ShowWidgets()
  for _, widget in ipairs(self.transform:GetAllBelow(WidgetViewBase)) do
    widget:UpdateView()
    widget:Show()
  end
end

-- What the last lessons have brought, perhaps before the app was closed.
function MusicalityMapPanel:Reward()
  local news = MapNews.Take("MusicianStudyMap")
  if news and news.biscuits > 0 then
    self.transform:GetBelow(BiscuitsCoinWidgetView):PlayAddBiscuitEffect(news.biscuits, false)
  end
  if news and news.isJustLearntAll then
    self.transform:After(PRAISE_AFTER, function() MessageBox.Tell(ALL_LEARNT) end)
  end
end

function MusicalityMapPanel:PlayMusic()
  local music = self.transform:Require(AudioSource, "Music").Clip
  if AudioManager.Instance.musicSource.Clip == music then
    AudioManager.Instance:PlayMusic()
  else
    AudioManager.Instance:PlayMusic(music)
  end
end

function MusicalityMapPanel:Reload()
  CourseServer.map(self.transform, function(map) self:Show(map) end)
end

-- All stations are open to whoever bought the course; the level says how far they have come, and so far the road is paved.
function MusicalityMapPanel:Show(map)
  local isFirst = self.courses == nil
  local before = self.reached
  local ofLevel = UserManager.Instance.me.MyLevel.levelNum + 1
  self.courses = map.courses
  for index, course in ipairs(map.courses) do
    self.stations[index]:Require(Text, "Stop/Label/Text").Value = course.chineseName
    self.isOpen[index] = tostring(course.isEnabled):lower() == "true"
    if self.isOpen[index] and index > ofLevel then
      self:OpenStation(index)
    elseif self.isOpen[index] and index > before then
      self:Reach(index, isFirst and 0 or ROAD_SECONDS)
    end
  end
  if isFirst then
    self:LookAt(self.reached, 0)
    self:Ride(math.max(1, self.reached - 1), 0)
    self:Ride(self.reached, 0)
  elseif self.reached > before then
    self:LookAt(self.reached, ROAD_SECONDS)
    self.transform:Require(AudioSource, "Unlock"):Play()
  end
end

function MusicalityMapPanel:OpenStation(index)
  local station = self.stations[index]
  station:Search("Open").Active = true
  station:Search("Closed").Active = false
end

-- The road fills, and then the station gets the sign of its level.
function MusicalityMapPanel:Reach(index, seconds)
  local station = self.stations[index]
  local function arrive()
    self:OpenStation(index)
    station:Find("Sign").Active = true
  end
  self.reached = index
  local road = index > 1 and self.roads[index - 1]:Require(Image, "Paved")
  if seconds > 0 and road then
    road.Node:TweenValue(0, 1, seconds, function(share) road.FillAmount = share end):OnComplete(function()
      arrive()
      station:GetBelow(Particles):Play()
    end)
  else
    arrive()
    if road then
      road.FillAmount = 1
    end
  end
end

function MusicalityMapPanel:WriteSigns()
  for index, level in ipairs(self.levels) do
    self.stations[index]:Require(Text, "Level").Value = level.chineseName
  end
end

function MusicalityMapPanel:LookAt(index, seconds)
  local view = self.world.Parent.Width
  local x = math.min(0, math.max(view - self.world.Width, view / 2 - self.stations[index].X))
  if seconds > 0 then
    self.world:TweenX(x, seconds):Ease("InOutSine")
  else
    self.world.X = x
  end
end

function MusicalityMapPanel:Ride(index, seconds)
  local kind = self.courses[index].type
  local vehicle = self.world:Find(VEHICLES[kind])
  local x = self.stations[index].X - STOPS_SHORT[kind]
  if seconds == 0 then
    vehicle.X = x
  else
    -- One that is there already pulls up a little, so that each click is a ride.
    return vehicle:TweenX(vehicle.X == x and x + 40 or x, seconds):Ease("InOutSine")
  end
end

function MusicalityMapPanel:Choose(index)
  if not self.isOpen[index] then
    return self:Refuse(index)
  elseif self.isRiding then
    return
  end
  if self.world:Find("Guide").Active then
    self.world:Find("Guide").Active = false
    app:SetNavigation(GUIDE_STEP)
  end
  self.isRiding = true
  AudioManager.Instance:PlaySFXOnClickCourseItem()
  self:Ride(index, RIDE_SECONDS):OnComplete(function()
    self.isRiding = false
    if not self.panel.isFrozen then
      Station.course = self.courses[index]
      MusicalityMapPanel.HideWidget()
      app:pushPanel("LessonManagerPanel")
    end
  end)
end

function MusicalityMapPanel:Refuse(index)
  local station = self.stations[index]
  local notice = self.world:Find("Notice")
  station:Require(Animator, "Closed"):Play("shake")
  notice.Active = true
  notice.AnchoredPosition = { station.X, station.Y - 120 }
  notice:Get(AudioSource):Play()
  if self.hiding then
    self.hiding:Stop()
  end
  self.hiding = self.transform:After(NOTICE_SECONDS, function() notice.Active = false end)
end
