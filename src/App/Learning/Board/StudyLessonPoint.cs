namespace Vesk.App.Learning;

/// <summary>A page point under the carousel; the template's toggle shows one of its two pictures.</summary>
public sealed class StudyLessonPoint : Component
{
    public void SetToggleState(bool isOn)
    {
        if (isOn)
            Node.Require<Toggle>().IsOn = true;
    }
}
