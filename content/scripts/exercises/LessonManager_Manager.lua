-- What the map, a station's board and its exercises hand to each other:
-- `course` for the board, `lesson` for the exercise that opens next, `nextOrder` for the board when it comes back.
LessonManager_Manager = {}

function LessonManager_Manager.open(lesson)
  LessonManager_Manager.lesson = lesson
  LuaInterfaces.GetInstance():pushPanel(lesson.panel)
end

-- The app calls this when a picture has been shared.
function LessonManager_Manager.OnShareSuccess()
  if LessonManager_Manager.board then
    LessonManager_Manager.board:ShowChooser(false)
  end
end

return LessonManager_Manager
