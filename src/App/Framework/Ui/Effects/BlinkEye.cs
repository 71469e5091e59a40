namespace Vesk.App.Framework;

/// <summary>Steps the images on and below its object through a row of sprites, resting on the first.</summary>
public sealed class BlinkEye : Component
{
    const int RestFrames = 60;

    /// <summary>An empty place hides the eyes for that step.</summary>
    public Sprite?[] eyeSptrites = [];

    /// <summary>Frames for each sprite.</summary>
    public int frameRate = 6;

    List<Image> eyeImages = [];
    bool isStart;
    int framesLeft;
    int index;

    public void StartEye()
    {
        isStart = true;
        framesLeft = frameRate;
    }

    protected override void OnCreate() => eyeImages = Node.GetAllBelow<Image>().FindAll(image => image.Node.ActiveInHierarchy);

    protected override void Update()
    {
        if (!isStart || eyeSptrites.Length == 0 || --framesLeft > 0)
            return;
        foreach (var image in eyeImages)
        {
            image.Sprite = eyeSptrites[index];
            if (image.Sprite is null)
                image.Node.SizeDelta = Vector2.Zero;
            else
                image.SetNativeSize();
        }
        framesLeft = frameRate + (index == 0 ? RestFrames : 0);
        index = (index + 1) % eyeSptrites.Length;
    }
}
