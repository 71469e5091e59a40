namespace Vesk.App.Practice;

/// <summary>The films that are still being made; the run waits for them before it ends.</summary>
public sealed class UnfinishedFilms : ILastWork
{
    const string Notice = "Prefabs/UI/PopUpPanels/LastWork";

    readonly List<Task> films = [];
    Node? notice;

    public UnfinishedFilms() => Stage.Current.Provide<ILastWork>(this);

    public int Count => films.Count(film => !film.IsCompleted);

    public bool IsDone => Count == 0;

    public void Add(Task film) => films.Add(film);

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
