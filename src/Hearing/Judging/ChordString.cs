namespace Vesk.Hearing;

/// <summary>Where in the spectrum a string of a chord can be told from the others.</summary>
sealed class ChordString
{
    public const float HighestHertz = 5900;

    const int LowestWrong = -6;
    const int HighestWrong = 4;
    const int WrongPartials = 5;

    public ChordString(int midi, int[] chord)
    {
        int[] above = [.. chord.Where(other => other > midi)], below = [.. chord.Where(other => other < midi)];
        Partials = [.. Enumerable.Range(1, ChordView.Partials).Select(number => new Partial(midi, number, chord))];
        Place =
        [
            chord.Length / 3f - 1, (midi - 57) / 12f, below.Length / 3f,
            below.Select(other => midi - other).DefaultIfEmpty(24).Min() / 12f,
            above.Select(other => other - midi).DefaultIfEmpty(24).Min() / 12f,
        ];
        WrongNotes =
        [
            .. from step in Enumerable.Range(LowestWrong, HighestWrong - LowestWrong + 1)
               where step != 0
               select OwnPartials(midi + step, chord).Take(WrongPartials).ToArray(),
        ];
    }

    public Partial[] Partials { get; }

    /// <summary>How high it lies, by itself and among the others.</summary>
    public float[] Place { get; }

    /// <summary>Of each note that a misplaced or missing finger would sound, the partials that no string of the chord has.</summary>
    public float[][] WrongNotes { get; }

    static float HertzOf(int midi) => (float)Pitch.ToHertz(midi);

    /// <summary>How far a frequency lies from the nearest partial of a note.</summary>
    static float Distance(float hertz, int midi) =>
        Math.Abs(hertz - HertzOf(midi) * Math.Max(1, MathF.Round(hertz / HertzOf(midi))));

    static IEnumerable<float> OwnPartials(int midi, int[] chord) =>
        from number in Enumerable.Range(1, 8)
        let hertz = number * HertzOf(midi)
        where hertz is > 75 and < 2600
        where chord.All(other => Distance(hertz, other) >= Math.Max(11, 0.017f * hertz))
        select hertz;

    public sealed class Partial
    {
        readonly int[] others;

        public Partial(int midi, int number, int[] chord)
        {
            others = [.. chord.Where(other => other != midi)];
            Hertz = number * HertzOf(midi);
            Place =
            [
                MathF.Log2(Hertz / 800) / 2, number / 6f - 1,
                Crowding(Hertz), Crowding(0.972f * Hertz), Crowding(1.029f * Hertz),
            ];
            Imitators =
            [
                .. from other in others
                   where Distance(Hertz, other) < Math.Max(12, 0.023f * Hertz)
                   select Neighbours(other, chord),
            ];
        }

        public float Hertz { get; }

        /// <summary>How high it lies, and how near to partials of the other strings.</summary>
        public float[] Place { get; }

        /// <summary>
        /// Of each string that has a partial here as well, two others nearby, if possible such as no third string has.
        /// </summary>
        public (float First, float Second)[] Imitators { get; }

        (float First, float Second) Neighbours(int other, int[] chord)
        {
            var pitch = HertzOf(other);
            var same = Math.Max(1, (int)MathF.Round(Hertz / pitch));
            float[] free =
            [
                .. from step in new[] { -1, 1, -2, 2, -3, 3 }
                   let hertz = (same + step) * pitch
                   where hertz is > 0 and < HighestHertz
                   where chord.All(third => third == other || Distance(hertz, third) > Math.Max(12, 0.02f * hertz))
                   select hertz,
            ];
            return free switch
            {
                [] => (Math.Max(1, same - 1) * pitch, (same + 1) * pitch),
                [var only] => (only, only),
                [var first, var second, ..] => (first, second),
            };
        }

        float Crowding(float hertz)
        {
            var most = 0f;
            foreach (var other in others)
            {
                var nearness = 1 - Distance(hertz, other) / Math.Max(16, 0.025f * hertz);

                // High partials are mostly weak, and hide less.
                most = Math.Max(most, nearness / (1 + 0.06f * Math.Max(0, hertz / HertzOf(other) - 1)));
            }
            return most;
        }
    }
}
