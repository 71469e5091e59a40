using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>How a chord of the trainer is held; strings run from the one nearest the player's chin.</summary>
/// <param name="Title">What the learner reads; two shapes of one chord have different names but the same title.</param>
/// <param name="Frets">-1 for a string that is not played.</param>
/// <param name="Fingers">The index finger is 0.</param>
public sealed record TrainerShape(string Title, int[] Frets, int[] Fingers, int[] Pitches, TrainerBarre? Barre)
{
    public const int Muted = -1;

    public static TrainerShape Read(JsonTree shape, JsonTree baseMidi)
    {
        int[] frets = [.. shape["frets"].Select(fret => fret.AsInt)];
        var barre = shape["barre"];
        return new TrainerShape(
            shape[shape.Has("title") ? "title" : "name"].Text,
            frets,
            [.. shape["fingers"].Select(finger => finger.AsInt)],
            [.. frets.Select((fret, index) => VeskTools.StringToMidi(baseMidi, index, fret))],
            barre.Exists ? new TrainerBarre(barre["fret"].AsInt, barre["startString"].AsInt, barre["endString"].AsInt) : null);
    }
}

/// <summary>One finger across several strings.</summary>
public sealed record TrainerBarre(int Fret, int StartString, int EndString);
