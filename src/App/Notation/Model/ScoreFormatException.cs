namespace Vesk.App.Notation;

/// <summary>Says why a text could not be read as a score.</summary>
public sealed class ScoreFormatException(string message, Exception? cause = null) : FormatException(message, cause);
