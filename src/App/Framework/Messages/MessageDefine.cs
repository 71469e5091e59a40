namespace Vesk.App.Framework;

/// <summary>The event names of <see cref="MessageDispatcherUI"/>.</summary>
public static class MessageDefine
{
    public const string DELTA_PLAYER_COIN = "DELTA_PLAYER_COIN";
    public const string DELTA_PLAYER_BISCUITS_COIN = "DELTA_PLAYER_BISCUITS_COIN";
}
