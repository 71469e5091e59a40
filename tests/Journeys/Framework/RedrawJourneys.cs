/*
 * Checks that drawing only the changes gives the same picture as drawing a frame whole. The steps
 * of a journey run one at a time, while a surface that is kept from frame to frame receives the
 * changes in the stage's DrawPhase. After each step the full draw list is replayed on a fresh
 * surface and the two are compared tile by tile.
 */
using System.Numerics;
using SkiaSharp;

namespace Vesk.Journeys;

/// <summary>A window draws only what has changed; nobody may ever see an old picture there.</summary>
public sealed class RedrawJourneys : Journey
{
    const int TileSide = 32;

    // At the rim of what is drawn again, single pixels of a picture's edges may be rounded another way.
    const double MostDifference = 1;

    Stage? watched;
    SKSurface? window;

    public static TheoryData<string> Journeys =>
    [
        """
        start
        wait LoginPanel
        sign-in
        run 3
        tap SettingButton
        run 1
        tap BackButton
        run 1
        window 1440 1080
        run 1
        tap Study
        run 2
        lesson 0 0
        run 2
        """,
        """
        sign-in
        include learner
        lesson 15 1
        play-along 0.8
        run 5
        tap PlayToggle
        run 1
        tap _Model
        run 4
        tap PlayToggle
        tap _ReadTab
        wait TablaturePanel
        run 2
        """,
    ];

    [Theory, MemberData(nameof(Journeys))]
    public void What_is_drawn_by_changes_looks_like_the_frame_drawn_whole(string steps)
    {
        foreach (var step in steps.Split('\n'))
        {
            Do(step);
            // A step such as "start" can replace the stage. The comparison hooks each new one
            // once, and the run that follows draws at least the first picture into the window.
            if (watched != App.Stage)
                (watched = App.Stage).DrawPhase += DrawChanges;
            App.Run(0.1);
            Assert.True(GreatestDifference() < MostDifference, $"After \"{step}\" an old picture stands on the screen.");
        }
    }

    /// <summary>
    /// The app goes first, since a frame drawn during its shutdown would still need the surface.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        window?.Dispose();
    }

    static SKSurface MakeSurface(Vector2 size) => SKSurface.Create(new SKImageInfo((int)size.X, (int)size.Y));

    void DrawChanges()
    {
        var size = watched!.Screen.WindowSize;
        // With no surface yet the left side is null, which also differs, so the first frame makes
        // one. "window 1440 1080" makes another.
        if (window?.Canvas.DeviceClipBounds.Width != (int)size.X)
        {
            window?.Dispose();
            window = MakeSurface(size);
        }
        watched.Shared<Renderer>().DrawChanges(window.Canvas);
    }

    /// <summary>The greatest of the tiles' mean differences, in steps of a colour's 255.</summary>
    double GreatestDifference()
    {
        using var whole = MakeSurface(App.Stage.Screen.WindowSize);
        App.Stage.Shared<Renderer>().DrawList.Replay(whole.Canvas);
        using var expected = whole.PeekPixels();
        using var shown = window!.PeekPixels();
        var wanted = expected.GetPixelSpan();
        var seen = shown.GetPixelSpan();
        // The extra column and row take the pixels left over by the division: 1080 / 32 is 33 with
        // 24 lines remaining.
        var columns = expected.Width / TileSide + 1;
        var differences = new int[columns * (expected.Height / TileSide + 1)];
        for (var i = 0; i < wanted.Length; i++)
        {
            var row = i / 4 / expected.Width / TileSide;
            var column = i / 4 % expected.Width / TileSide;
            differences[row * columns + column] += Math.Abs(wanted[i] - seen[i]);
        }
        // A tile has 3 * 1024 = 3072 colour values. Four pixels turned from black to white add
        // 3060 and pass at 0.996, a fifth fails. Taking the worst tile keeps a small stale spot
        // from being averaged away.
        return differences.Max() / (3.0 * TileSide * TileSide);
    }
}
