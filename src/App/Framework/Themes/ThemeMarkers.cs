namespace Vesk.App.Framework;

/// <summary>The name under which some templates carry their <see cref="ThemeIniter"/>.</summary>
public sealed class InstrumentIniter : ThemeIniter;

/// <summary>Marks an object whose colour a theme sets.</summary>
public sealed class ColorIniter : Component;
