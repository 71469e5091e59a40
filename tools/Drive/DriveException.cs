namespace Vesk.Drive;

/// <summary>A step could not be done, or the app logged an error meanwhile.</summary>
public sealed class DriveException(string message) : Exception(message);
