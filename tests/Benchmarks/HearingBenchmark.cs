using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using Vesk.Hearing;

namespace Vesk.Benchmarks;

/// <summary>The tuner, and the engine at its busiest: slowed track, metronome, echo, notes to judge, and a recording.</summary>
public sealed class HearingBenchmark : IBenchmark
{
    const double Speed = 0.75;
    const double Frame = 1 / 60.0;
    const int Runs = 5;

    static readonly int[][] Tune = [[64], [62], [48, 52, 55, 60, 64], [55], [57], [43, 47, 50, 55, 59, 67], [59], [45]];
    static readonly ScoreNote[] Notes =
        [.. Enumerable.Range(0, 48).Select(i => new ScoreNote(1 + 0.3 * i, Tune[i % Tune.Length], 0.28))];

    public string Group => "hearing";

    public void Run(Report report)
    {
        var band = SynthPlayer.Render(Timbre.Piano, Notes.Select(note => note with { Time = note.Time - 0.9 }));
        var learner = SynthPlayer.Render(Timbre.Guitar, Notes.Select(note => note with { Time = note.Time / Speed }));
        var track = new Track(band.ToStereo());
        var first = Play(track, learner);
        var runs = Enumerable.Range(0, Runs).Select(_ => Play(track, learner)).ToArray();

        report.AtLeast("hearing.times-real-time", runs.Select(run => run.TimesRealTime).Order().ElementAt(2), 20);
        report.AtMost("hearing.audio-path-bytes", first.Bytes + runs.Sum(run => run.Bytes), 0);
        report.AtMost("hearing.audio-path-locks", LocksOnAudioPath(), 0);
        report.AtLeast("hearing.notes-heard", runs[0].Hits, Notes.Length);
        report.AtMost("hearing.answer-ms", SlowestAnswer(), 60);

        var pitches = 0;
        Listen(report, "tuner", learner, engine =>
        {
            engine.TunerRead += reading => pitches += reading.Midi > 0 ? 1 : 0;
            engine.TunerOn = true;
        });
        report.AtLeast("hearing.tuner-pitches-read", pitches / Runs, Notes.Length);
        Listen(report, "chord", learner, engine => engine.ListenForChord(Tune[2]));
    }

    static (double TimesRealTime, long Bytes, int Hits) Play(Track track, Sound learner)
    {
        var path = Path.GetTempFileName();
        var room = new SteppedRoom { Leak = 0.3f };
        var engine = room.Engine;
        var hits = 0;
        var next = 0;
        var bytes = 0L;
        engine.Judged += verdict => hits += verdict.Matched ? 1 : 0;
        engine.Open(track);
        engine.Speed = Speed;
        engine.Metre = new Metre(100, 4, 4);
        engine.MetronomeOn = true;
        engine.StartRecording(path);
        engine.Play();
        room.Play(learner);

        // The processor time of all threads, the encoder's too: unlike the clock it doesn't count other programs.
        var start = Environment.CpuUsage.TotalTime;
        for (var time = 0.0; time < learner.Duration; time += Frame)
        {
            for (; next < Notes.Length && Notes[next].Time - 0.2 * Speed <= engine.Position; next++)
                engine.Expect(new NoteRequest(next % 6, Notes[next].Pitches) { Time = Notes[next].Time });
            bytes += Step(room);
        }
        engine.Dispose();
        var busy = Environment.CpuUsage.TotalTime - start;
        File.Delete(path);
        return (learner.Duration / busy.TotalSeconds, bytes, hits);
    }

    /// <summary>Reports what a way to listen costs that needs no song.</summary>
    static void Listen(Report report, string name, Sound learner, Action<MusicEngine> begin)
    {
        var runs = Enumerable.Range(0, Runs).Select(_ => Run()).ToArray();
        report.AtLeast($"hearing.{name}-times-real-time", runs.Select(run => run.TimesRealTime).Order().ElementAt(2), 20);
        report.AtMost($"hearing.{name}-bytes", runs.Sum(run => run.Bytes), 0);

        (double TimesRealTime, long Bytes) Run()
        {
            var room = new SteppedRoom();
            using var engine = room.Engine;
            begin(engine);
            room.Play(learner);

            var start = Environment.CpuUsage.TotalTime;
            var bytes = 0L;
            for (var time = 0.0; time < learner.Duration; time += Frame)
                bytes += Step(room);
            return (learner.Duration / (Environment.CpuUsage.TotalTime - start).TotalSeconds, bytes);
        }
    }

    /// <summary>Lets a frame pass, and tells the bytes that the audio path allocated in it.</summary>
    static long Step(SteppedRoom room)
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        room.Advance(Frame);
        var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        room.Engine.Dispatch();
        return bytes;
    }

    /// <summary>The locks, and collections that hide one, in all that the audio thread's objects can hold.</summary>
    static int LocksOnAudioPath()
    {
        const BindingFlags All = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

        string[] marks = ["Lock", "Mutex", "Semaphore", "ResetEvent", "Concurrent", "Blocking"];
        var library = typeof(MusicEngine).Assembly;
        var reached = new HashSet<Type>();
        Reach(library.GetType("Vesk.Hearing.AudioPath", throwOnError: true)!);
        return reached.Count(type => marks.Any(type.Name.Contains)) + (UsesMonitor(library) ? 1 : 0);

        void Reach(Type type)
        {
            if (!reached.Add(type))
                return;
            foreach (var held in type.HasElementType ? [type.GetElementType()!] : type.GenericTypeArguments)
                Reach(held);
            if (type.Assembly != library)
                return;
            var kinds = library.GetTypes().Where(other => other.BaseType == type);
            foreach (var held in type.GetFields(All).Select(field => field.FieldType).Concat(kinds))
                Reach(held);
        }
    }

    /// <summary>Any object can be locked through the monitor, so the library must not refer to it at all.</summary>
    static bool UsesMonitor(Assembly library)
    {
        using var file = new PEReader(File.OpenRead(library.Location));
        var metadata = file.GetMetadataReader();
        return metadata.TypeReferences.Any(type => metadata.GetString(metadata.GetTypeReference(type).Name) == nameof(Monitor));
    }

    static double SlowestAnswer()
    {
        var notes = Array.FindAll(Notes, note => note.Pitches.Count == 1);
        var slowest = 0.0;
        Offline.Judge(notes, SynthPlayer.Render(Timbre.Guitar, notes),
            answered: (verdict, time) => slowest = Math.Max(slowest, time - notes[verdict.Slot].Time));
        return 1000 * slowest;
    }
}
