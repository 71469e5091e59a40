namespace Vesk.App.Social;

public sealed partial class ProfilePanel
{
    /// <summary>An instrument on the wall as a button, which is off while that instrument is the current one.</summary>
    public sealed class InstrumentBtn : Component
    {
        Button btn => Node.Require<Button>();

        /// <param name="AnimDuration">Without effect: the state changes at once.</param>
        public void setState(bool active, float AnimDuration, Action? onFinish)
        {
            btn.Enabled = false;
            onFinish?.Invoke();
            btn.Enabled = !active;
            instance?.RefreshTheme();
        }

        public void SetStateWithAnimation(bool active, Action? onFinish) => setState(active, 0, onFinish);

        public void SetStateImmediately(bool active) => setState(active, 0, null);
    }
}
