namespace Vesk.App.Framework;

/// <summary>An invisible cover that keeps the pointer away while it has been raised more often than lowered.</summary>
public sealed class UIMask : Component
{
    Image image = null!;
    int openUIMaskTimes;

    public void SetStatus(bool isActive)
    {
        openUIMaskTimes += isActive ? 1 : -1;
        image.Enabled = openUIMaskTimes > 0;
        if (isActive && !image.Enabled)
            AppLog.Error("某次关闭超出限制");
    }

    public bool IsActive() => image.IsRunning;

    protected override void OnCreate()
    {
        image = Node.Require<Image>();
        image.Enabled = false;
    }
}
