namespace Vesk.App.Start;

/// <summary>Where a link from a home-screen widget leads.</summary>
public sealed record DeepLinkWidgetsInfo
{
    public Instrument Instrument { get; set; }
    public CourseGrade CourseGrade { get; set; }
}

/// <summary>Marks the object to which a platform addresses deep links.</summary>
public sealed class DeepLinkListener : Component;

/// <summary>Marks the object to which a platform addresses shortcuts.</summary>
public sealed class IosShortcuts : Component;

/// <summary>Marks the object to which a platform addresses changes of resolution.</summary>
public sealed class SetResolution : Component;
