namespace Vesk.Hearing;

/// <summary>The devices that one engine works with.</summary>
public sealed record SoundDevices(ISpeaker Speaker, IMicrophone Microphone, IAudioClock Clock);
