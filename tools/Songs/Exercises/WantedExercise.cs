using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Songs;

/// <summary>A lesson of the musicality course as its world file has it.</summary>
/// <param name="Clip">"m", course and lesson: the name of its files, by which the server finds them.</param>
public sealed record WantedExercise(string Clip, string Panel, JsonObject Play)
{
    public const string WorldFile = "content/worlds/musicality.json";

    /// <summary>Without the look that may follow it, as in "echo-drum".</summary>
    public string Mode => $"{Play["mode"]}".Split('-')[0];

    public static List<WantedExercise> In(Workspace workspace)
    {
        var lenient = new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
        var world = JsonNode.Parse(workspace.Read(WorldFile), documentOptions: lenient)!;
        return
        [
            .. from course in world["grades"]![0]!["courses"]!.AsArray().Index()
               from lesson in course.Item!["lessons"]!.AsArray().Index()
               let clip = $"m{course.Index:00}{lesson.Index:00}"
               select new WantedExercise(clip, $"{lesson.Item!["panel"]}", lesson.Item["play"]!.DeepClone().AsObject()),
        ];
    }
}
