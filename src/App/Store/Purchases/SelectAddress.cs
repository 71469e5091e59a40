namespace Vesk.App.Store;

/// <summary>The stamp on which province, city and district are set by three wheels.</summary>
public sealed class SelectAddress : Component
{
    public SelectAddress_Scroll SP = null!;
    public SelectAddress_Scroll SC = null!;
    public SelectAddress_Scroll SD = null!;

    const float SecondsToLeave = 0.25f;

    JsonTree allDatas = JsonTree.Missing;
    Region saved;

    public Signal OnSaved { get; } = new();

    public Region Chosen => new(SP.GetSelectName(), SC.GetSelectName(), SD.GetSelectName());

    public void Open(Region region)
    {
        if (!allDatas.Exists)
            allDatas = StrRes.GetPCDS();
        saved = region;
        Node.Active = true;
        SP.SetDatas(NamesIn(allDatas), region.Province);
    }

    public void Save()
    {
        Node["Stamp"].Leave(SecondsToLeave, Ease.InQuad, (stamp, share) => stamp.Shift = new(0, share * Stage.Root.Height));
        Cancel();
        OnSaved.Raise(this);
    }

    public void Cancel() => Node.Active = false;

    protected override void OnCreate()
    {
        // Many cities have districts of the same name, which are other places.
        SP.OnSelected.Add(() => SC.SetDatas(
            NamesIn(allDatas[SP.GetSelectName()]), SP.GetSelectName() == saved.Province ? saved.City : ""));
        SC.OnSelected.Add(() => SD.SetDatas(
            NamesIn(allDatas[SP.GetSelectName()][SC.GetSelectName()]),
            (SP.GetSelectName(), SC.GetSelectName()) == (saved.Province, saved.City) ? saved.Area : ""));
    }

    static IEnumerable<string> NamesIn(JsonTree level) => level.Members.Select(member => member.Key);
}
