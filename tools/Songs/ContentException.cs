namespace Vesk.Songs;

/// <summary>Something is wrong with a source file; the message says where and what.</summary>
public sealed class ContentException(string message) : Exception(message);
