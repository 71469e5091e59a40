/*
 * Presents one album as a card on the play map and opens its page. Init fills in name, picture,
 * optional size and a badge for news; the pointer then lights or darkens the lamps, and
 * OnLoadCourse switches to the album's page unless something else takes its place.
 */
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>An album of the play world, as a stage of the festival.</summary>
public sealed class PlayCourseItem : CourseItem, IPointerEnterHandler, IPointerExitHandler
{
    const float LightSeconds = 0.4f;

    Image Lamps => Node.Require<Image>("Lamps");

    public void Init(int order, VeskCourse course, Archive? archive, JsonTree sizes)
    {
        Init(order, course);
        Node.Require<Text>("Text").Value = course.chineseName;
        var picture = Node.Require<RawImage>("_img");
        picture.Texture = MapPictures.Find(archive, course.chineseName, "defaultPlay1");
        // Sizes are keyed by album name; an album without an entry keeps the size of the cloned
        // card.
        if (sizes[course.chineseName] is { Exists: true } size)
            Node.Size = new(size["width"].AsFloat, size["height"].AsFloat);
        if (course.hasNewLesson || course.hasNewCourse)
        {
            // When both flags are set, the text for a new lesson wins.
            LoadHelper.GetGameObjectInstance("playmap_newnotification", Node).Require<Text>("_frame/_text").Value =
                StrRes.GetText(course.hasNewLesson ? "000401" : "000402");
        }
    }

    /// <summary>The lamps light up from both feet of the arch to its top.</summary>
    public void OnPointerEnter(PointerEvent e) => Light(1, LightSeconds);

    public void OnPointerExit(PointerEvent e) => Light(0, 0);

    public override void OnLoadCourse()
    {
        // The offer is asked only while the card still exists; if it steps in, the album is not
        // opened.
        if (IsDestroyed || NotificationOffer.TakesPlaceOfSong())
            return;
        app.canvasManager.GrowFrom(Node, Node["Opening"]);
        app.canvasManager.SwitchPanel(VeskPanel.PlayCoursePanel);
    }

    void Light(float share, float seconds) => Node.TweenProperty(
        Lamps, nameof(Image.FillAmount), () => Lamps.FillAmount, value => Lamps.FillAmount = value, share, seconds);
}
