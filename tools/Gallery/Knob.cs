namespace Vesk.Gallery;

/// <summary>Lets the slider or toggle on its object set a public member of another object or its components.</summary>
public sealed class Knob : Component
{
    public Node Target = null!;

    /// <summary>Such as "Image.FillAmount" or "Node.Width".</summary>
    public string Sets = "";

    protected override void OnStart()
    {
        var (ownerName, memberName) = Sets.Split('.') is [var left, var right] ? (left, right) : ("Node", Sets);
        object owner = ownerName == "Node" ? Target : Target.Components.First(component => component.GetType().Name == ownerName);
        var member = Member.Of(owner.GetType()).First(candidate => candidate.Name == memberName);

        Node.Get<Toggle>()?.SetSilently((bool)member.Get(owner)!);
        Node.Get<Toggle>()?.OnValueChanged.Add(isOn => member.Set!(owner, isOn));
        Node.Get<Slider>()?.SetSilently(Convert.ToSingle(member.Get(owner)));
        Node.Get<Slider>()?.OnValueChanged.Add(value => member.Set!(owner, member.Type.IsEnum
            ? Enum.ToObject(member.Type, (int)value)
            : Convert.ChangeType(value, member.Type)));
    }
}
