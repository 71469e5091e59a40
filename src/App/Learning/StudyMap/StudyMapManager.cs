namespace Vesk.App.Learning;

/// <summary>Wires the four controllers of the loaded map (null without one), and switches their input on and off.</summary>
public sealed class StudyMapManager : Component
{
    public MapMoveController? mapMoveController { get; private set; }

    public MapTouchController? mapTouchController { get; private set; }

    public MapScaleController? mapScaleController { get; private set; }

    public StudyCourseUnlockController? unlockController { get; private set; }

    public void Init(Node? mapRoot)
    {
        mapScaleController = mapRoot?.Require<MapScaleController>();
        mapMoveController = mapRoot?.Require<MapMoveController>();
        mapTouchController = mapRoot?.Require<MapTouchController>();
        unlockController = mapRoot?.Require<StudyCourseUnlockController>();

        // The pan limits follow from the scale, so that comes first.
        mapScaleController?.Init();
        mapMoveController?.Init();
        mapTouchController?.Init();
        unlockController?.Init(this);
    }

    public void EnableMapControl() => SetMapControl(true);

    public void DisableMapControl() => SetMapControl(false);

    void SetMapControl(bool isOn)
    {
        mapMoveController?.Enabled = isOn;
        mapTouchController?.Enabled = isOn;
        mapScaleController?.Enabled = isOn;
    }
}
