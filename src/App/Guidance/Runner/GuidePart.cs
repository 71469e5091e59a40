namespace Vesk.App.Guidance;

/// <summary>
/// The guides of one kind of screen: a component beside the <see cref="GuideItem"/>. Their steps run as routines of the runner,
/// which stops them all when another guide begins.
/// </summary>
public abstract class GuidePart : VeskElement
{
    protected GuideItem Runner => field ??= Node.Require<GuideItem>();
}
