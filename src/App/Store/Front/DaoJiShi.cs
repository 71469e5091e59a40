namespace Vesk.App.Store;

/// <summary>Counts hours, minutes and seconds down to nothing.</summary>
public sealed class DaoJiShi : Component
{
    public Text shi = null!;
    public Text fen = null!;
    public Text miao = null!;

    float time;

    public void SetStart(int seconds) => Show(time = seconds);

    public void Show(float seconds)
    {
        var whole = Math.Max(0, (int)MathF.Floor(seconds));
        shi.Value = $"{whole / 3600:00}";
        fen.Value = $"{whole / 60 % 60:00}";
        miao.Value = $"{whole % 60:00}";
    }

    protected override void Update()
    {
        if (time > 0)
            Show(time -= Clock.DeltaTime);
    }
}
