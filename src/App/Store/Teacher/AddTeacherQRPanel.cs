namespace Vesk.App.Store;

/// <summary>The teacher's chat id to scan or copy, offered after a purchase or a reward.</summary>
public sealed class AddTeacherQRPanel : LuaPanel;
