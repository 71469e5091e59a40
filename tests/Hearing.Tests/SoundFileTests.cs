/*
 * Checks that sounds encoded as WAV or MP3 survive being read back, and that unusable input is
 * refused. The tests build their input in memory, from generated samples or raw bytes, and pass it
 * through SoundFile. Only the missing-file check goes through Track.
 */
namespace Vesk.Hearing.Tests;

public class SoundFileTests
{
    [Theory]
    [InlineData(false, 1, 22050)]
    [InlineData(false, 2, 96000)]
    [InlineData(true, 1, 48000)]
    [InlineData(true, 2, 44100)]
    public void What_is_written_comes_back_in_time_at_any_rate(bool mp3, int channels, int rate)
    {
        var tone = Lesson.Tone(440, 1, rate);
        tone = channels == 2 ? tone.ToStereo() : tone;

        var read = SoundFile.Read(mp3 ? SoundFile.ToMp3(tone) : SoundFile.ToWav(tone)).Resample(48000);

        // A mono tone written as MP3 is still read back with two channels, whereas WAV keeps its
        // channel count.
        Assert.Equal(mp3 ? 2 : channels, read.Channels);
        Assert.Equal(48000, read.Frames);
        var errors = read.ToMono().Samples.Zip(Lesson.Tone(440, 1).Samples, (one, other) => Math.Abs(one - other));
        // The first and last 2000 frames, about 42 ms each, are left out, because resampling and
        // MP3 coding disturb the edges of a tone.
        Assert.InRange(errors.Skip(2000).SkipLast(2000).Max(), 0, mp3 ? 0.01 : 0.001);
    }

    [Fact]
    public void Broken_files_are_refused_with_a_reason()
    {
        var noise = new byte[5000];
        new Random(1).NextBytes(noise);
        byte[][] broken =
        [
            [], "<html>Not found</html>"u8.ToArray(), noise, SoundFile.ToWav(new Sound([], 1, 48000)),
            SoundFile.ToWav(new Sound(new float[5000], 1, 1)), SoundFile.ToWav(new Sound(new float[5000], 1, 1 << 29)),
        ];

        Assert.All(broken, bytes => Assert.Throws<SoundFileException>(() => SoundFile.Read(bytes)));
        Assert.Contains("absent.mp3", Assert.Throws<SoundFileException>(() => Track.Load("absent.mp3")).Message);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_cut_off_file_gives_what_it_has(bool mp3)
    {
        var tone = Lesson.Tone(440, 8);
        var whole = mp3 ? SoundFile.ToMp3(tone) : SoundFile.ToWav(tone);

        // Half of eight seconds is about four; the range leaves room for a little lost at the cut.
        Assert.InRange(SoundFile.Read(whole[..(whole.Length / 2 + 1)]).Duration, 3.6, 4.1);
    }
}
