namespace Vesk.App.Practice;

/// <summary>
/// Remembers how a song was left for the tuner or the sheet. Whoever comes back finds it like that, and paused; whoever opens the
/// lesson again begins anew.
/// </summary>
public sealed class SongPlace : SongPart
{
    /// <summary>A guided song goes on this much earlier, so that the note for which the band waits arrives once more.</summary>
    const float GuideRunUp = 0.25f;

    public bool IsKept => Last.Place is { } place && place.SongId == Song.practice?.id;

    public ModelType Mode => IsKept ? Last.Place!.Mode : ModelType.Performance;

    static Memory Last => Stage.Current.Shared<Memory>();

    public static void Forget() => Last.Place = null;

    public void Keep() => Last.Place = new(
        Song.practice!.id, Song.ModelType, Song.practiceProccessSliderC.Loop, Song.GetReferenceTime(), Song.tablatureVC.Scores,
        Song.Guides.OnlyListens, Song.IsGuided ? app.guideManager.GuideItem.Notes.noteIndex : null);

    /// <summary>Once the song is loaded, in its <see cref="Mode"/>.</summary>
    public void Return()
    {
        var place = Last.Place!;
        Forget();
        Song.practiceProccessSliderC.Loop = place.Loop;
        Song.tablatureVC.Scores = place.Scores;
        Song.BeginPass();
        Song.SeekNow(place.GuidedNote == null ? place.Time : Math.Max(place.Time - GuideRunUp, 0));
        Song.playToggle.SetValue(false);
        if (place.OnlyListens)
            Song.Guides.OnlyListen();
        else if (place.GuidedNote is { } note)
            Song.Guides.Continue(note);
    }

    sealed record Place(
        string SongId, ModelType Mode, (float A, float B) Loop, float Time, NoteScoreStore Scores, bool OnlyListens,
        int? GuidedNote);

    sealed class Memory
    {
        public Place? Place;

        public Memory() => MessageManager.RegisterMessage(typeof(SessionEndedMessage), _ => Forget());
    }
}
