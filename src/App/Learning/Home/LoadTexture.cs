namespace Vesk.App.Learning;

/// <summary>Gives the home screen's play entry the lettering of the ukulele or the guitar.</summary>
public sealed class LoadTexture : Component
{
    public Sprite? sprite;
    public Sprite? spritePlay;

    protected override void OnStart()
    {
        var words = Node.Require<Image>("Play/PlayWords");
        if (GlobalData.IsUkulele)
            words.Sprite = sprite;
        else if (GlobalData.IsGuitar)
            words.Sprite = spritePlay;
        if (AppConst.IsTraditional)
            words.SetNativeSize();
    }
}
