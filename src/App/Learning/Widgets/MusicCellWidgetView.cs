using System.Collections;

namespace Vesk.App.Learning;

/// <summary>Counts the learner's music cells up to their new total, once, and then removes itself.</summary>
public sealed class MusicCellWidgetView : WidgetViewBase
{
    const int LongIncrement = 11;
    const int SlowSteps = 3;
    const float CountVolume = 0.8f;

    public AudioClip? longCellIncrease;
    public AudioClip? shortCellIncrease;
    public Vector2 initAnchorPos = new(-92.15f, 0);
    public Vector2 initPivot = new(1, 0.5f);

    bool isCounting;

    /// <summary>The seconds before a step of the count, from step 1 on.</summary>
    public static float StepTime(int step, int increment) =>
        increment <= SlowSteps ? 1f / increment
        : step > increment - SlowSteps ? 0.2f
        : (increment >= LongIncrement ? 1.4f : 0.4f) / (increment - SlowSteps);

    public override void Init()
    {
        rtf.Pivot = initPivot;
        rtf.AnchoredPosition = initAnchorPos;
        Show();
    }

    public override void Show() => Node.Active = VeskPlatform.getLoginType() != VeskPlatform.visitor;

    public override void Hide() => Node.Active = false;

    public override void UpdateView()
    {
    }

    /// <param name="cellIncrement">The cells that the user's total has just grown by.</param>
    public void RefreshMusicCell(int cellIncrement, Action? OnChangeEnd)
    {
        if (cellIncrement >= 1 && Node.ActiveInHierarchy && !isCounting)
            StartRoutine(Count(cellIncrement, OnChangeEnd));
    }

    // Unmasks the screen, also when the count was cut short.
    protected override void OnDisable()
    {
        if (!isCounting)
            return;
        isCounting = false;
        AudioManager.Instance?.SetSFXSourcevolume(1);
        CanvasManager.instance?.SetUIMask(false);
    }

    IEnumerator Count(int increment, Action? onEnd)
    {
        var label = Node.GetBelow<Text>()!;
        var start = (app.userManager.me?.musicCell ?? increment) - increment;
        isCounting = true;
        app.canvasManager.SetUIMask(true);
        app.audioManager.SetSFXSourcevolume(CountVolume);
        app.audioManager.PlaySFX(increment >= LongIncrement ? longCellIncrease : shortCellIncrease);
        var due = Clock.Time;
        for (var step = 0; step <= increment; step++)
        {
            label.Value = $"<size=47>+ </size><size=38>{start + step}</size>";
            due += step < increment ? StepTime(step + 1, increment) : 1;

            // In a long frame several steps are due.
            if (due > Clock.Time)
                yield return Wait.Seconds(due - Clock.Time);
        }
        onEnd?.Invoke();
        Node.Destroy();
    }
}
