using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>Counts hours, minutes and seconds down to nothing.</summary>
public sealed class DaoJiShi : Component
{
    public Text shi = null!;
    public Text fen = null!;
    public Text miao = null!;

    // A moment of the clock, since time also passes while another tab is shown.
    double end;

    /// <summary>Counts to the end of an event, or hides where that isn't to be shown.</summary>
    public void ShowTimeOf(Json_normalPromotionPayload promotion)
    {
        var isTimed = int.TryParse(promotion.countdownTimerInSeconds, out var seconds);
        Node.Active = isTimed && ServerText.Flag(promotion.displayCountdownTimer);
        SetStart(seconds);
    }

    public void SetStart(int seconds)
    {
        end = Clock.Time + seconds;
        Show(seconds);
    }

    public void Show(float seconds)
    {
        var whole = Math.Max(0, (int)MathF.Floor(seconds));
        Flip(shi, whole / 3600);
        Flip(fen, whole / 60 % 60);
        Flip(miao, whole % 60);
    }

    static void Flip(Text digits, int number)
    {
        if (digits.Value == $"{number:00}")
            return;
        digits.Value = $"{number:00}";
        digits.Node.GetAbove<Arrival>()?.Begin();
    }

    protected override void Update() => Show((float)(end - Clock.Time));
}
