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

    /// <summary>Puts the menus one below the other, as high as their songs make them.</summary>
    public void Stack()
    {
        var height = 0f;
        foreach (var menu in menus.Where(menu => menu.Node.Active))
        {
            menu.Node.Y = -height;
            height += menu.Node.Height;
        }
        Node.Height = height + MarginBelow;
        SongBookMapPanel.instance?.UpdateContentView();
    }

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
        Stack();
    }
}
