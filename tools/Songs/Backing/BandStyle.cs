namespace Vesk.Songs;

/// <summary>The General MIDI programs that the band plays.</summary>
public enum Voice
{
    Piano = 0, ElectricPiano = 4, Celesta = 8, Glockenspiel = 9, MusicBox = 10, Vibraphone = 11, Marimba = 12,
    Dulcimer = 15, Organ = 16, Accordion = 21,
    Harmonica = 22, NylonGuitar = 24, SteelGuitar = 25, UprightBass = 32, FingerBass = 33, Cello = 42, Pizzicato = 45, Harp = 46,
    Strings = 48, SlowStrings = 49, Oohs = 53, Oboe = 68, Clarinet = 71, Flute = 73, Recorder = 74, WarmPad = 89, Banjo = 105,
    Zither = 107, Kalimba = 108,
}

/// <summary>The keys of a General MIDI drum kit.</summary>
public enum Drum
{
    Kick = 36, Rim = 37, Snare = 38, FloorTom = 41, HiHat = 42, LowTom = 45, MidTom = 47, Crash = 49, Tambourine = 54,
    HighConga = 63, LowConga = 64, Maracas = 70, HighBlock = 76, LowBlock = 77, Triangle = 81,
}

public enum DrumKit { Standard = 0, Brushes = 40, Orchestra = 48 }

/// <summary>One drum's bar in four, three and six: a sign an eighth, X strong, x normal, o soft.</summary>
/// <param name="From">The third of the song, from 0, in which it comes in.</param>
public sealed record DrumRow(Drum Drum, int From, string InFour, string InThree = "", string InSix = "");

/// <summary>The band of one kind of song.</summary>
/// <remarks>Chord patterns have a sign an eighth: c a short chord, C a held one, a digit one of its notes.</remarks>
public sealed record BandStyle(Voice Melody, Voice Chords, Voice Answers, string InFour, string InThree, string InSix,
    DrumRow[] Drums)
{
    public const string Trainer = "trainer";
    public const string Drill = "drill";

    static readonly Drum[] Toms = [Drum.MidTom, Drum.MidTom, Drum.LowTom, Drum.FloorTom];
    static readonly Drum[] Congas = [Drum.LowConga, Drum.LowConga, Drum.HighConga, Drum.LowConga];

    public static readonly Dictionary<string, BandStyle> All = new()
    {
        ["chinese"] = new(Voice.Flute, Voice.Zither, Voice.Harp, "1.2.3.2.", "1.2.3.", "1.2.3.",
        [
            new(Drum.Maracas, 0, "o.x.o.x.", "x.o.o.", "xooxoo"),
            new(Drum.LowBlock, 1, "x.....x.", "x....."),
            new(Drum.HighBlock, 2, "..x..x.."),
        ]) { Fill = [Drum.LowBlock, Drum.HighBlock, Drum.HighBlock, Drum.LowBlock], PadFromStart = true },
        ["children"] = new(Voice.Recorder, Voice.Marimba, Voice.Glockenspiel, "..c...c.", "..c.c.", "..c..c",
        [
            new(Drum.Maracas, 0, "x.o.x.o.", "x.o.o.", "xooxoo"),
            new(Drum.Tambourine, 1, "..x...x.", "..x.x.", "...x.."),
            new(Drum.Kick, 2, "x...x..."),
        ]) { Fill = [Drum.HighBlock, Drum.LowBlock, Drum.HighBlock, Drum.LowBlock] },
        ["folk"] = new(Voice.Clarinet, Voice.Accordion, Voice.Banjo, "..c...c.", "..c.c.", "..c..c",
        [
            new(Drum.HiHat, 0, "..x...x.", "..x.x.", "x.ox.o"),
            new(Drum.Snare, 1, "..x..ox."),
            new(Drum.Kick, 1, "x...x...", "x.....", "x..x.."),
        ]) { Kit = DrumKit.Brushes },
        ["waltz"] = new(Voice.Clarinet, Voice.Pizzicato, Voice.Vibraphone, "..c...c.", "..c.c.", "..c..c",
        [
            new(Drum.HiHat, 0, "..x...x.", "..o.o.", "x.ox.o"),
            new(Drum.Snare, 1, "", "..x.x."),
            new(Drum.Kick, 1, "", "x....."),
        ]) { Kit = DrumKit.Brushes, PadFromStart = true },
        ["lilt"] = new(Voice.Flute, Voice.Harp, Voice.Vibraphone, "1.2.3.2.", "1.2.3.", "123212",
        [
            new(Drum.Maracas, 0, "x.x.x.x.", "x.x.x.", "xooxoo"),
            new(Drum.Rim, 1, "", "", "...x.."),
            new(Drum.Kick, 1, "", "", "x....."),
        ]) { Kit = DrumKit.Brushes, Fill = Congas },
        ["jig"] = new(Voice.Dulcimer, Voice.Accordion, Voice.Banjo, "..c...c.", "..c.c.", "c.cc.c",
        [
            new(Drum.Maracas, 0, "", "", "xooxoo"),
            new(Drum.LowConga, 0, "x.x.x.x.", "x.x.x.", "X..x.o"),
            new(Drum.Tambourine, 1, "", "", "...x.."),
            new(Drum.Kick, 2, "", "", "x..x.."),
        ]) { Fill = Congas },
        ["blues"] = new(Voice.Harmonica, Voice.Organ, Voice.Vibraphone, "...c..c.", "..c.c.", "..c..c",
        [
            new(Drum.HiHat, 0, "x.x.x.x.", "x.x.x.", "x.xx.x"),
            new(Drum.Rim, 0, "..x...x."),
            new(Drum.Kick, 1, "x..ox..."),
            new(Drum.Snare, 2, "..x...x."),
        ]) { Pad = Voice.Organ, LastHit = Drum.Crash, BassWalks = true, BassLeadsFromStart = true },
        ["classical"] = new(Voice.Oboe, Voice.Harp, Voice.Vibraphone, "1.2.3.2.", "1.2.3.", "123",
        [
            new(Drum.Triangle, 2, "o.......", "o....."),
        ]) { Pad = Voice.Strings, Bass = Voice.Cello, Kit = DrumKit.Orchestra, Fill = [], LastHit = null, PadFromStart = true },
        ["pop"] = new(Voice.Flute, Voice.Vibraphone, Voice.MusicBox, "C..C..C.", "C...c.", "C..C..",
        [
            new(Drum.Maracas, 0, "o.x.o.x.", "x.o.o.", "xooxoo"),
            new(Drum.Rim, 1, "..x...x.", "....x."),
            new(Drum.Kick, 1, "x..xx...", "x....."),
            new(Drum.HiHat, 2, "xoxoxoxo"),
        ]) { Pad = Voice.WarmPad, LastHit = Drum.Crash, BassLeadsFromStart = true },
        [Drill] = new(Voice.Vibraphone, Voice.Pizzicato, Voice.MusicBox, "C...C...", "C.....", "C..C..",
        [
            new(Drum.HiHat, 0, "x.x.x.x.", "x.x.x.", "xooxoo"),
            new(Drum.Rim, 1, "..x...x."),
        ]) { Fill = [], LastHit = null },
        [Trainer] = new(Voice.Piano, Voice.Piano, Voice.Piano, "C", "C", "C", [])
        {
            Fill = [], LastHit = null, Demonstrates = true,
        },
    };

    public Voice Pad { get; init; } = Voice.SlowStrings;
    public Voice Bass { get; init; } = Voice.FingerBass;
    public DrumKit Kit { get; init; }
    public Drum[] Fill { get; init; } = Toms;
    public Drum? LastHit { get; init; } = Drum.Triangle;
    public bool PadFromStart { get; init; }
    public bool BassWalks { get; init; }
    public bool BassLeadsFromStart { get; init; }

    /// <summary>The track shows the learner what to play, so the melody sounds as written and in front.</summary>
    public bool Demonstrates { get; init; }
}
