namespace Vesk.App.Framework;

/// <summary>Marks an object whose graphics use the app's own shaders, which is how all graphics are drawn.</summary>
public sealed class ResetShader : Component;

/// <summary>Marks an object that is only there to hold on to assets.</summary>
public sealed class ResKeeper : Component;
