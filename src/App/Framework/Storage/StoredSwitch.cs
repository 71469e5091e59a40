namespace Vesk.App.Framework;

/// <summary>A switch that outlives the run, stored as the text "True" or "False".</summary>
public sealed record StoredSwitch(string Key, bool Default)
{
    public bool IsOn
    {
        get => bool.TryParse(StoredSettings.GetString(Key), out var isOn) ? isOn : Default;
        set => StoredSettings.SetString(Key, value.ToString());
    }
}
