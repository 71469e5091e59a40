namespace Vesk.App.Api;

/// <summary>Which course grades an offer covers.</summary>
public enum GiftCourseType
{
    Primary,
    Intermediate,
    All,
    none,
}

/// <summary>Sums up an offer's list of grades.</summary>
static class GiftCourses
{
    public static GiftCourseType Of(List<string> degrees) => degrees switch
    {
        ["Primary"] => GiftCourseType.Primary,
        ["Intermediate"] => GiftCourseType.Intermediate,
        { Count: > 1 } => GiftCourseType.All,
        _ => GiftCourseType.none,
    };
}
