namespace Vesk.App.Practice;

/// <summary>A keyboard song, played from the staff.</summary>
public sealed class PianoMusicalNotationPanel : KeyboardLessonPanel;

/// <summary>The keyboard's pitch and rhythm drills.</summary>
public sealed class PianoTrainerPanel : KeyboardLessonPanel;

/// <summary>The whole sheet of a keyboard song.</summary>
public sealed class PianoTablaturePanel : LuaPanel;
