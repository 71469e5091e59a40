namespace Vesk.Gallery;

/// <summary>Starts the effects that wait for a screen's call, at first and whenever its button is pressed.</summary>
public sealed class EffectShow : Component
{
    public void Play()
    {
        Node.GetAllBelow<StarController>().ForEach(stars => stars.SetViewWithAnim(0.2f, 0, 2));
        Node.GetAllBelow<Shake>().ForEach(shake => shake.BeginShake());
        Node.GetAllBelow<BlinkEye>().ForEach(eye => eye.StartEye());
        Node.GetAllBelow<UIAnimation_TextScrollUp>().ForEach(roll => roll.Play());
        Node.GetAllBelow<Arrival>().ForEach(arrival => arrival.Begin());
        Node.Search("Confetti")?.Require<Particles>().Play();
    }

    protected override void OnStart() => Play();
}
