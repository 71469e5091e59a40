namespace Vesk.App.Practice;

/// <summary>A developer's field for the id of the lesson that an exercise opened by hand asks for.</summary>
public sealed class TestRhythm : Component
{
    public InputField inputField = null!;

    /// <summary>Empty without such a field, null while nothing has been typed into it.</summary>
    public static string? lessonId
    {
        get => Stage.Current.Shared<Typed>().Id;
        set => Stage.Current.Shared<Typed>().Id = value;
    }

    public void Changed(string id) => lessonId = id;

    protected override void OnStart()
    {
        lessonId = null;
        inputField.OnEndEdit.Add(Changed);
    }

    sealed class Typed
    {
        public string? Id { get; set; } = "";
    }
}
