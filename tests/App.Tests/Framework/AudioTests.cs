using Vesk.App.Framework;
using Vesk.Scene;

namespace Vesk.App.Tests.Framework;

public sealed class AudioTests : BareRun
{
    static AudioClip Silence(double seconds) => new("silence", new float[(int)(seconds * 8000)], 1, 8000);

    [Fact]
    public void The_channels_take_their_stored_switches_and_only_a_clip_restarts_the_music()
    {
        StoredSettings.SetString(AudioManager.SfxToggleKey, "False");
        var audio = AddManager();
        var second = AddManager();
        Assert.False(audio.MusicMute);
        Assert.True(audio.SFXMute);
        Assert.True(second.IsDestroyed);
        Assert.Same(audio, AudioManager.Instance);

        audio.PlayMusic(Silence(5));
        Stage.Run(1);
        audio.PlayMusic();
        Assert.Equal(1, audio.musicSource.Time, 0.05);
        audio.PlayMusic(audio.musicSource.Clip);
        Assert.Equal(0, audio.musicSource.Time, 0.05);
    }

    [Fact]
    public void An_effect_that_is_switched_off_is_silent_but_as_long_as_ever()
    {
        var audio = AddManager();
        audio.SFXMute = true;
        var effect = Stage.Root.AddChild("Effect").Add<EffectSource>(source =>
        {
            source.Clip = Silence(2);
            source.PlayOnEnable = true;
        });
        Stage.Run(1);
        Assert.True(effect.Mute);
        Assert.True(effect.IsPlaying);

        audio.SFXMute = false;
        Stage.Run(0.1);
        Assert.False(effect.Mute);
    }

    [Theory]
    [InlineData(0.15, 0.15)]
    [InlineData(2, 0.3)]
    public void A_button_swells_until_its_clip_ends_or_has_sounded_long_enough(double clip, double pulse)
    {
        var button = Stage.Root.AddChild("Button");
        button.Add<AudioSource>().Clip = Silence(clip);
        button.Add<AudioPlay>().Play();
        Stage.Run(pulse - 0.05);
        Assert.Equal(1.1f, button.Scale.X);
        Stage.Run(0.1);
        Assert.Equal(1, button.Scale.X);
    }

    AudioManager AddManager()
    {
        var node = Stage.Root.AddChild("Audio");
        var music = node.Add<AudioSource>();
        var effects = node.Add<AudioSource>();
        return node.Add<AudioManager>(audio =>
        {
            audio.musicSource = music;
            audio.sfxSource = effects;
        });
    }
}
