/*
 * Lifts the wagon while its chord plays and lowers it afterwards, moving risen between 0 and 1
 * each frame.
 */
namespace Vesk.App.Practice;

/// <summary>Rises on its springs while the chord that rides on it sounds.</summary>
public sealed class ChordWagon : Pose
{
    const float Height = 8;
    const float Seconds = 0.2f;

    AudioPlay? chord;
    float risen;

    protected override void OnStart() => chord = Node.GetAllBelow<AudioPlay>().FirstOrDefault();

    protected override void Update()
    {
        var isSounding = chord is { Node.ActiveInHierarchy: true } && chord.GetIsPlaying();
        // The clamp below makes risen land on exactly 0 or 1, so this comparison ends the movement
        // reliably.
        if (risen == (isSounding ? 1 : 0))
            return;
        risen = Math.Clamp(risen + (isSounding ? 1 : -1) * Clock.DeltaTime / Seconds, 0, 1);
        Shift = new(0, Height * Ease.OutBack.At(risen));
    }
}
