namespace Vesk.App.Store;

/// <summary>The course grades whose packages the store has for the current instrument.</summary>
public enum GradeOffer
{
    AllGrades,
    PrimaryOnly,
    IntermediateOnly,
    NoGrade,
}
