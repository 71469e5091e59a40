namespace Vesk.App.Worlds;

/// <summary>All songs by initial letter.</summary>
public sealed class SongBookIndexPanel : LuaPanel;
