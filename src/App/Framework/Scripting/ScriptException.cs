namespace Vesk.App.Framework;

/// <summary>A script failed; the message names its file and line.</summary>
public sealed class ScriptException(string message, Exception? cause = null) : Exception(message, cause);
