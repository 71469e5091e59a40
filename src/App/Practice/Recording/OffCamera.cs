namespace Vesk.App.Practice;

/// <summary>Marks a canvas group that the learner sees but a film doesn't.</summary>
public sealed class OffCamera : Component;
