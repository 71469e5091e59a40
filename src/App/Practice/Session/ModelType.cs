namespace Vesk.App.Practice;

/// <summary>A performance is the whole song for a score; practice repeats a loop. The names go to the server.</summary>
public enum ModelType { Performance = 0, Practice = 1, None = 2 }
