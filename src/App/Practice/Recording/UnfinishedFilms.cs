namespace Vesk.App.Practice;

/// <summary>The films that are still being made; the run waits for them before it ends.</summary>
public sealed class UnfinishedFilms : ILastWork
{
    const string Notice = "Prefabs/UI/PopUpPanels/LastWork";

    readonly List<(Task Making, PlayRecordValue Film)> films = [];
    Node? notice;

    public UnfinishedFilms() => Stage.Current.Provide<ILastWork>(this);

    public int Count => films.Count(film => !film.Making.IsCompleted);

    /// <summary>How many are films of the learner who is there.</summary>
    public int OwnCount => films.Count(film => !film.Making.IsCompleted && film.Film.IsOwn);

    public bool IsDone => Count == 0;

    public void Add(Task making, PlayRecordValue film) => films.Add((making, film));

    public void SetAwaited(bool isAwaited)
    {
        notice?.Destroy();
        notice = null;
        if (!isAwaited)
            return;
        CanvasManager.instance.PauseForBox();
        notice = VeskResLoader.LoadAndInstantiate_Base(Notice, CanvasManager.instance.canvasRtf);
    }
}
