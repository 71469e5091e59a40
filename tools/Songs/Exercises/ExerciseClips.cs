using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Songs;

/// <summary>Replaces each sound text of an exercise that runs at the learner's pace by a clip and its notes.</summary>
public sealed class ExerciseClips(WantedExercise exercise, SongSources sources)
{
    const string Folder = "content/musicality/audioclips.archive";
    const int UsualTempo = 88;
    const double TailSeconds = 0.7;
    const int LowestFret = 40;
    const int HighestFret = 69;

    readonly List<Recording> clips = [];

    JsonObject Play => exercise.Play;

    /// <summary>Every note of the guitar's first frets, for a neck on the screen.</summary>
    public static IEnumerable<Recording> Plucks => Enumerable.Range(LowestFret, HighestFret - LowestFret + 1).Select(key =>
        new Recording($"{Folder}/guitar_{key}_pluck.mp3",
            [Ensemble.Notes(Voice.SteelGuitar, [new Hit(0, Ticks.Half, key, Ensemble.Velocity)])], UsualTempo, Seconds: 1.6));

    /// <summary>Changes the exercise's data, and returns the clips that it now names.</summary>
    public List<Recording> Arrange()
    {
        if (Play["home"] is { } home)
            Play["home"] = Sound($"[{home}]h", 0, "home");
        foreach (var side in new[] { "left", "right" })
        {
            if (Play[side] is { } text)
                Play[side] = Sound($"{text}", 0, side);
        }
        Replace("steps", (pitch, index) => Sound($"{pitch}q", index, "step"));
        Replace("chords", (chord, index) => Sound($"[{chord}]h", index, "chord"));
        Replace("rounds", (text, index) => Sound($"{text}", index, Letter(0)));
        Replace("items", Question);
        return clips;
    }

    static string Letter(int index) => $"{(char)('a' + index)}";

    void Replace(string list, Func<JsonNode, int, object> make)
    {
        if (Play[list] is JsonArray items)
            Play[list] = JsonSerializer.SerializeToNode(items.Select((item, index) => make(item!, index)).ToList());
    }

    object Question(JsonNode item, int index) => exercise.Mode switch
    {
        "sides" => new { side = $"{item[0]}", sound = Sound($"{item[1]}", index, Letter(0)) },
        "pick" => new { sounds = item.AsArray().Select((text, part) => Sound($"{text}", index, Letter(part))).ToList() },
        "name" => new
        {
            answer = $"{item[1]}",
            choices = $"{item[0]}".Split(' ').Select(name => new { name, sound = Sound($"[{name}]h", 0, name) }).ToList(),
        },
        "order" => Puzzle([.. item["pieces"]!.AsArray().Select(text => PhraseReader.Read($"{text}", sources))],
            [.. $"{item["form"]}".Split(' ').Select(letter => letter[0] - 'A')], index),
        _ => throw new ContentException($"the mode \"{exercise.Mode}\" has no items"),
    };

    object Puzzle(List<Phrase> pieces, List<int> form, int index) => new
    {
        pieces = pieces.Select((piece, part) => Sound(piece, index, Letter(part))).ToList(),
        form = form.ConvertAll(piece => piece + 1),
        whole = Sound(form.Select(piece => pieces[piece]).Aggregate((begun, next) => begun.Then(next)), index, "whole"),
    };

    JsonNode Sound(string text, int question, string part) => Sound(PhraseReader.Read(text, sources), question, part);

    JsonNode Sound(Phrase phrase, int question, string part)
    {
        var clip = $"{exercise.Clip}_{question}_{part}";
        var bpm = (int?)Play["tempo"] ?? phrase.Tempo ?? UsualTempo;
        var seconds = Math.Round(Ticks.ToSeconds(phrase.Length, bpm), 3);
        clips.Add(new Recording($"{Folder}/{clip}.mp3", Parts(phrase), bpm, seconds + TailSeconds));
        return JsonSerializer.SerializeToNode(new
        {
            clip, bpm, seconds, beats = Phrase.Quarters(phrase.Length), tonic = phrase.Tonic,
            notes = phrase.Attacks.Select(attack => attack.Describe()),
        })!;
    }

    IReadOnlyList<Part> Parts(Phrase phrase)
    {
        if (phrase.Band.Count > 0)
            return phrase.Band;
        var voice = exercise.Panel == "GuitarPerformPanel" ? Voice.SteelGuitar : Voice.Piano;
        Part[] parts = phrase.Attacks[0].Keys is []
            ? Ensemble.Rhythm([.. phrase.Attacks])
            : [Ensemble.Notes(voice, Ensemble.Hits(phrase.Attacks))];
        var needsBeat = phrase.HasRests && phrase.Tempo == null;
        return needsBeat ? [.. parts, Ensemble.Shaker(0, phrase.Length, Ticks.Quarter, Ticks.Whole)] : parts;
    }
}
