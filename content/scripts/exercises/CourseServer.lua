-- What the musicality course asks of the game server. Replies for an object that is gone by then are dropped.
local CourseServer = {}

local MAP_NAME = "MusicianStudyMap"

local function request(method, path, fields)
  local built = HttpRequest():setUrl("GameServer", path):setMethod(method):set("userId", LuaInterfaces.GetInstance():getUserId())
  for name, value in pairs(fields) do
    built:set(name, value)
  end
  return built
end

local function whileAlive(owner, callback)
  return function(...)
    if not (owner and owner.IsDestroyed) then
      callback(...)
    end
  end
end

local function get(owner, path, fields, onPayload, coversScreen)
  local onReply = whileAlive(owner, function(reply) onPayload(reply.payload) end)
  PlaygroundManager.Instance:Ask(request("GET", path, fields):enableMask(coversScreen == true):setOnResponse(onReply))
end

-- Without an owner, the learner waits for the way there.
function CourseServer.map(owner, onMap)
  get(owner, "map/list", { instrumentName = "Musicality" }, function(list)
    for _, map in ipairs(list.maps) do
      if map.name == MAP_NAME then
        get(owner, "course/listByMapIdWithUnlock", { mapId = map._id }, onMap, owner == nil)
      end
    end
  end, owner == nil)
end

function CourseServer.levels(owner, onLevels)
  get(owner, "level/list", { degree = "Primary" }, function(list) onLevels(list.levels) end)
end

-- Asks for the course of a panel that has nothing to show without it.
function CourseServer.needCourse(panel, courseId, onCourse)
  panel:Need(request("GET", "course/listOneWithUnlock", { courseId = courseId }), function(reply) onCourse(reply.payload) end)
end

function CourseServer.course(owner, courseId, onCourse)
  get(owner, "course/listOneWithUnlock", { courseId = courseId }, onCourse)
end

-- Slides are asked for as games too. While the exercise is still being made, the learner sees how far it is.
function CourseServer.lesson(owner, lessonId, onLesson)
  get(owner, "course/listOneLessonByLessonInfo", { lessonId = lessonId, lessonType = "game" }, onLesson, true)
end

-- The top bar and the profile show level, music cells and biscuits, also when the learner has left before the reply.
local function keepGains(gains)
  local me = UserManager.Instance.me
  me.MyLevel.levelNum = tonumber(gains.newLevelInfo.weight)
  me.MyLevel.chineseName = gains.newLevelInfo.chineseName
  me.musicCell = me.musicCell + tonumber(gains.musicCellChange)
  me.BiscuitsCoin = gains.userAssetsInfo.biscuit
end

function CourseServer.report(owner, lesson, hundredths, onDone)
  local done = whileAlive(owner, onDone)
  request("POST", "progress/createOne", {
    lessonId = lesson._id, courseId = lesson.courseId, lessonType = lesson.lessonType,
    score = tostring(hundredths / 100), musicCell = tostring(hundredths),
    progress = "1", pitch = "-1", rhythm = "-1", duration = "0", studyPlanName = "", isFromChallenge = "false",
  }):mustArrive():setOnResponse(function(reply)
    keepGains(reply.payload)
    done(true)
  end):setOnError(function() done(false) end):setOnNetError(function() done(true, true) end):send()
end

return CourseServer
