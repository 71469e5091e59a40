namespace Vesk.Gallery;

/// <summary>The gallery's window: the list of scenes, and beside it the one that is chosen.</summary>
public sealed class Shelf : Component
{
    public Node Choices = null!;
    public Node Showcase = null!;
    public Node Outlines = null!;
    public Text Complaint = null!;

    Exhibits Exhibits => Stage.Get<Exhibits>();

    public void Show(string name)
    {
        if (name.Length == 0)
            return;
        Showcase.DestroyChildren();
        Complaint.Value = "";
        try
        {
            Exhibits.Show(name, Showcase);
        }
        catch (KeyNotFoundException failure)
        {
            Complaint.Value = failure.Message;
        }
    }

    /// <summary>Shows what was typed, and frees the list for the next choice.</summary>
    public void ShowByName(string name)
    {
        Choices.Require<ToggleGroup>().SetAllOff();
        Show(name);
    }

    public void ShowOutlines(bool shown) => Outlines.Active = shown;

    protected override void OnCreate()
    {
        foreach (var name in Exhibits.Scenes)
        {
            var choice = Choices[0].Clone();
            choice.Name = choice.Require<Text>("Text").Value = name;
            choice.Active = true;
            choice.Require<Toggle>().OnValueChanged.Add(isOn => Show(isOn ? name : ""));
        }
    }
}
