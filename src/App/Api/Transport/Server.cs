namespace Vesk.App.Api;

/// <summary>The kinds of server; a member's name is the key of its base address in the configuration.</summary>
public enum Server
{
    GameServer,
    LogServer,
    WarehouseServer,
}
