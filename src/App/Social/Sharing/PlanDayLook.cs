namespace Vesk.App.Social;

/// <summary>The morning on the card of a plan day: each instrument has its own, and a later grade another one.</summary>
public sealed class PlanDayLook
{
    public Instrument instrument;
    public CourseGrade grade = CourseGrade.Primary;
    public Sprite scene = null!;

    /// <summary>The colour of the calendar's head and its digits.</summary>
    public Color band;

    /// <summary>The colour around the card.</summary>
    public Color ground;

    /// <summary>Null keeps the card's own.</summary>
    public Sprite? neck;

    /// <summary>The sentence with a gap for the day's number.</summary>
    public string prompt = "301307";

    public string slogan = "991111";
}
