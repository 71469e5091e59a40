namespace Vesk.Desktop;

/// <summary>Holds off the desktop's screen saver.</summary>
sealed class ScreenSaver : IDisplayPower
{
    public bool KeepAwake
    {
        get => !SDL_ScreenSaverEnabled();
        set => _ = value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }
}
