namespace Vesk.Desktop;

/// <summary>No window can be shown; the message is meant for the person who started the program.</summary>
public sealed class WindowException(string message) : Exception(message);
