namespace Vesk.App.Framework;

/// <summary>One star of a result.</summary>
public sealed class StarItem : VeskElement
{
    public Image image = null!;
    public Sprite? yellowStar;
    public Sprite? whiteStar;
    public Animator? animator;
    public AudioClip? starClip;
    public Particles? starEffects;

    public void SetViewImmediate(bool isPositive) => image.Sprite = isPositive ? yellowStar : whiteStar;

    public void SetViewWithAnim(bool isPositive)
    {
        if (!isPositive)
            return;
        SetViewImmediate(true);
        animator?.SetTrigger("Play");
        Stage.Live<AudioManager>()?.PlaySFX(starClip);
        starEffects?.Play();
    }

    public void ResetStar() => SetViewImmediate(false);
}
