namespace Vesk.App.Practice;

/// <summary>
/// Remembers how a song was left for the tuner or the sheet. Whoever comes back finds it like that, and paused; whoever opens the
/// lesson again begins anew.
/// </summary>
public sealed class SongPlace : SongPart
{
    /// <summary>Seconds by which a guided song goes on earlier, so that the note for which the band waits comes once more.</summary>
    const float GuideRunUp = 0.25f;

    public bool IsKept => Last.Place is { } place && place.SongId == Song.practice?.id;

    public ModelType Mode => IsKept ? Last.Place!.Mode : ModelType.Performance;

    static Memory Last => Stage.Current.Shared<Memory>();

    /// <summary>Whoever left a song for its sheet while practising goes back to that.</summary>
    public static bool IsPractising => Last.Place is { Mode: ModelType.Practice };

    /// <summary>Where the sheet was left for the tuner.</summary>
    public static float SheetTime { get => Last.SheetTime; set => Last.SheetTime = value; }

    public static void Forget()
    {
        Last.Place = null;
        SheetTime = 0;
        PeluAU.Engine.StopRecording();
    }

    /// <summary>A pass that is over, or for which the loop was set anew, is no place to go back to, but its beginning is.</summary>
    public void Keep()
    {
        SheetTime = 0;
        var isUnderWay = Song.state != E_States.Stopped;
        Last.Place = new(
            Song.practice!.id, Song.ModelType, Song.practiceProccessSliderC.Loop,
            isUnderWay ? Song.GetReferenceTime() : Song.StartTime, isUnderWay ? Song.tablatureVC.Scores : null,
            Song.Guides.OnlyListens, Song.IsGuided ? app.guideManager.GuideItem.Notes.noteIndex : null);
    }

    /// <summary>Restores what was kept, once the song is loaded in its <see cref="Mode"/>.</summary>
    public void Return()
    {
        var place = Last.Place!;
        Last.Place = null;
        SheetTime = 0;
        Song.practiceProccessSliderC.Loop = place.Loop;
        Song.tablatureVC.Scores = place.Scores ?? Song.tablatureVC.Scores;

        // Misses from before the detour, with strings out of tune perhaps, no longer help to break the run off.
        Song.tablatureVC.Scores.ForgetLoss();
        Song.BeginPass(goesOn: place.Time > 0);
        Song.SeekNow(place.GuidedNote == null ? place.Time : Math.Max(place.Time - GuideRunUp, 0));
        Song.playToggle.SetValue(false);
        Song.lyricManager.SeekLyricEnd(place.Time);
        if (place.OnlyListens)
            Song.Guides.OnlyListen();
        else if (place.GuidedNote is { } note)
            Song.Guides.Continue(note);
    }

    sealed record Place(
        string SongId, ModelType Mode, (float A, float B) Loop, float Time, NoteScoreStore? Scores, bool OnlyListens,
        int? GuidedNote);

    sealed class Memory
    {
        public Place? Place;
        public float SheetTime;

        public Memory() => MessageManager.RegisterMessage(typeof(SessionEndedMessage), _ => Forget());
    }
}
