namespace Vesk.Hear;

/// <summary>Plays backing tracks: bass, chords, drums, and often the very notes that the learner is asked for.</summary>
sealed record Band(Instrument[] Basses, Instrument[] Pads, Instrument[] Leads, Instrument[] Drums)
{
    public float[] Accompany(Composer composer, List<Written> exercise, Instrument? doubling, int length, Random random)
    {
        var track = new float[length];
        var bass = random.OneOf(Basses);
        var pad = random.OneOf(Pads);
        var lead = doubling ?? random.OneOf(Leads);
        var drumGain = random.Sometimes(0.8) ? random.Gain(-12, 0) : 0;
        var padGain = random.Gain(-16, -6);
        var degree = 0;
        var melodyAlone = random.Sometimes(0.15);
        for (var beat = 0; !melodyAlone && beat * composer.Beat < Scene.Seconds; beat++)
        {
            var time = composer.Start % composer.Beat + beat * composer.Beat;
            degree = beat % 4 == 0 ? random.OneOf(0, 1, 3, 4, 5) : degree;
            int Note(int step, int lowest) => lowest + (composer.Key + Composer.Scale[(degree + step) % 7] + 60 - lowest) % 12;
            if (beat % 2 == 0)
                bass.Play(track, new Stroke(time, Note(0, 36), 1.8 * composer.Beat, 0.7), random);
            for (var step = 0; step <= 4 && beat % 2 == 0; step += 2)
                pad.Play(track, new Stroke(time, Note(step, 52), 1.9 * composer.Beat, padGain), random);
            Drums[beat % 2].Play(track, new Stroke(time, 60, 1, drumGain), random);
            random.OneOf(Drums[2..]).Play(track, new Stroke(time + composer.Beat / 2, 60, 1, drumGain / 3), random);
        }

        var guide = melodyAlone || doubling is not null || random.Sometimes(0.6) ? random.Gain(-14, 0) : 0;
        var octave = random.OneOf(0, 0, 12);
        foreach (var written in guide > 0 ? exercise : [])
        {
            var gain = guide / Math.Sqrt(written.Notes.Length);
            foreach (var midi in written.Pitches)
                lead.Play(track, new Stroke(written.Time, midi + octave, written.Duration, gain), random);
        }
        Acoustics.Scale(track, 0.7f / track.Max(Math.Abs));
        return track;
    }
}
