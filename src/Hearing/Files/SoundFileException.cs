namespace Vesk.Hearing;

/// <summary>A sound file is missing, empty or cannot be decoded.</summary>
public sealed class SoundFileException(string message, Exception? cause = null) : IOException(message, cause);
