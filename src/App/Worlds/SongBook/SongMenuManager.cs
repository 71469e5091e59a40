namespace Vesk.App.Worlds;

/// <summary>The lowest section of the song book: songs of the learner's level, and of two themes.</summary>
public sealed class SongMenuManager : VeskElement
{
    // Room for the menu bar below the last menu.
    const float MarginBelow = 172.4f;

    SongMenuItemManager[] menus = [];

    /// <summary>Where a chosen theme is shown.</summary>
    public SongMenuItemManager songMenuSecondManager => menus[1];

    public void Init() => new Http_TagGetTagsForUser
    {
        userId = ServerInterface.getUserId(), level = app.userManager.me?.MyLevel?.levelNum ?? 0,
    }.Send(SetTagsForUser);

    protected override void OnCreate() => menus =
    [
        .. new[] { "First", "Second", "Third" }.Select(place => Node.Require<SongMenuItemManager>($"SongMenu{place}Manager")),
    ];

    void SetTagsForUser(Json_GetTagsForUser reply)
    {
        if (IsDestroyed)
            return;
        for (var i = 0; i < menus.Length; i++)
        {
            menus[i].Node.Active = i < reply.tags.Count;
            if (i < reply.tags.Count)
                menus[i].SetChangeTag(reply.tags[i]);
        }
        var last = menus.LastOrDefault(menu => menu.Node.Active)?.Node;
        Node.Height = (last?.Height - last?.Y ?? 0) + MarginBelow;
        SongBookMapPanel.instance?.UpdateContentView();
    }
}
