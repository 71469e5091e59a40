-- Opens the place that a notification names. Its route is a list of words that each end in ";", such as
-- "type;playCourse;order;3;" or "music&courseOrder=3&lessonIdx=2&lessonName=Intro;".
PushLocate = {}

-- A notification interrupts only these screens, never a lesson.
local RESTING_PANELS = {
  "TopPanel", "StudyMapPanel", "PracticeMapPanel", "SongBookMapPanel", "MusicalityMapPanel", "GiftBagPanel",
}

local function push(panel)
  return function()
    LuaInterfaces.GetInstance():pushPanel(panel)
  end
end

local PLACES = {
  home = function(root) root:LocateToTopPanel() end,
  playMap = function(root) root:LocateToPlayMapPanel() end,
  giftBag = function(root) root:StartRoutine(root:LocateToGiftBagPanel()) end,

  oldGiftBag = function()
    OldGiftBagPanel.FromPage = "Notification"
    push("OldGiftBagPanel")()
  end,

  clockIn = push("ClockInSharePanel"),

  playCourse = function(root, route)
    local order = tonumber(route:match(";(%d+);"))
    if order then
      root:StartRoutine(root:LocateToPlayCoursePanel(order))
    end
  end,

  music = function(root, route)
    root:StartRoutine(root:LocateToPlayMapMusic(route:match("music[^;]*")))
  end,

  test = function(root)
    if root.IsDevMode then
      push("TestLuaPanel")()
    end
  end,
}

-- Musicality has no study plan, and so no days, and no songs to perform.
local NOT_IN_MUSICALITY = { clockIn = true, playMap = true, playCourse = true, music = true }

local function isResting()
  for _, panel in ipairs(RESTING_PANELS) do
    if CanvasManager.instance:CheckTopPanel(panel) then
      return true
    end
  end
  return false
end

function PushLocate:PushLocateTo(route, ignoreCheckPanel)
  if not (ignoreCheckPanel or isResting()) then
    return
  end
  for word in route:gmatch("[^;&%s]+") do
    if PLACES[word] then
      return GlobalData.IsMusicality and NOT_IN_MUSICALITY[word] or PLACES[word](VeskApplication.instance, route)
    end
  end
end
