/*
 * Keeps the course states of one map by course order, rebuilding them whole from each server
 * reply.
 */
namespace Vesk.App.Learning;

/// <summary>The learner's progress on one map.</summary>
[Scriptable]
public sealed class MapState
{
    public Dictionary<int, CourseState> courseStates = [];

    public void SetState(Json_listByMapIdWithUnlock data)
    {
        courseStates.Clear();
        foreach (var entry in data.courses)
        {
            var state = new CourseState();
            state.SetState(entry);
            // Of two entries with the same order the later one stays.
            courseStates[ServerText.Int(entry.order)] = state;
        }
    }

    public CourseState? GetCourseState(int order) => courseStates.GetValueOrDefault(order);
}
