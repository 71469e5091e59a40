namespace Vesk.App.Guidance;

/// <summary>Plays records of different instruments, one after the other.</summary>
public sealed class Gramophone : Component
{
    const float DegreesPerSecond = 200;

    public AudioClip[] records = [];

    /// <summary>The text ids of what one hears.</summary>
    public string[] titles = [];
    public Node disc = null!;
    public Text title = null!;

    int next;

    AudioSource Sound => Node.Require<AudioSource>();

    /// <summary>Puts on the next record; after the last one it is quiet.</summary>
    public void Next()
    {
        Sound.Clip = records.ElementAtOrDefault(next);
        if (Sound.Clip != null)
        {
            AudioManager.Instance.StopMusic();
            Sound.Play();
        }
        title.Value = next < titles.Length ? StrRes.GetText(titles[next]) : "";
        next = (next + 1) % (records.Length + 1);
    }

    public void Stop()
    {
        Sound.Stop();
        title.Value = "";
        next = 0;
    }

    protected override void Update()
    {
        title.Node.Parent!.Active = title.Value != "";
        if (Sound.IsPlaying)
            disc.Rotation -= DegreesPerSecond * Clock.DeltaTime;
    }
}
