using Vesk.Hearing;

namespace Vesk.App.Framework;

/// <summary>Lends the music engine's sound file reader to the scene's audio clips.</summary>
public sealed class SoundFileDecoder : IAudioDecoder
{
    public AudioSamples Decode(byte[] encoded)
    {
        try
        {
            var sound = SoundFile.Read(encoded);
            return new AudioSamples(sound.Samples, sound.Channels, sound.SampleRate);
        }
        catch (SoundFileException failure)
        {
            throw new InvalidDataException(failure.Message, failure);
        }
    }
}
