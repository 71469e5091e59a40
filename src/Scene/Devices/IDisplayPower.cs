namespace Vesk.Scene;

/// <summary>Keeps the screen saver away while the learner's hands are on the instrument.</summary>
public interface IDisplayPower
{
    bool KeepAwake { get; set; }
}
