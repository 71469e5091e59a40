namespace Vesk.App.Framework;

/// <summary>A bench for developers that lists the script screens.</summary>
public sealed class TestLuaPanel : LuaPanel;

/// <summary>The one-off screens of the musicality course.</summary>
public sealed class SpecialPanel : LuaPanel;

/// <summary>The short survey after the first keyboard course.</summary>
public sealed class QuestionnaireSurveyPanel : LuaPanel;
