namespace Vesk.Gallery;

/// <summary>Writes the last thing that a control below it reported into a text.</summary>
public sealed class EventLog : Component
{
    public Text Line = null!;

    protected override void OnStart()
    {
        foreach (var component in Node.GetAllBelow<Component>())
        {
            var name = component.Node.Name;
            (component as Button)?.OnClick.Add(() => Show(name, "clicked"));
            (component as Toggle)?.OnValueChanged.Add(isOn => Show(name, isOn ? "on" : "off"));
            (component as Slider)?.OnValueChanged.Add(value => Show(name, $"{value:0.##}"));
            (component as ScrollView)?.OnValueChanged.Add(place => Show(name, $"{place.X:0.00}, {place.Y:0.00}"));
            (component as InputField)?.OnValueChanged.Add(text => Show(name, $"changed to {text}"));
            (component as InputField)?.OnEndEdit.Add(text => Show(name, $"ended with {text}"));
        }
    }

    void Show(string name, string what) => Line.Value = $"{name}: {what}";
}
