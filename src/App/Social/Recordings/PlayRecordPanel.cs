/*
 * Lists the learner's own films, to be played or deleted. ShowFilms builds the rows from the
 * stored films and runs again when the number of unfinished ones changes. The play button opens
 * the sharing panel and hands it the film by message; the delete button removes the file and its
 * upload, then CutOut lets the row fall and builds the list anew.
 */
using System.Globalization;
using Vesk.App.Practice;

namespace Vesk.App.Social;

/// <summary>The learner's films, over the profile page that has opened it.</summary>
public sealed class PlayRecordPanel : VeskElement, IDrawScope
{
    const string DeleteFilmText = "995653";
    const float FallSeconds = 0.25f;
    const float FallHeight = 1000;

    public Node videoItemContent = null!;
    public Node noPlayRecord = null!;

    /// <summary>
    /// The number the list was last built with; Update compares it in each frame.
    /// </summary>
    int unfinished;

    public void OnClickBackBtn() => Node.Destroy();

    protected override void OnStart() => ShowFilms();

    protected override void Update()
    {
        if (Stage.Shared<UnfinishedFilms>().OwnCount != unfinished)
            ShowFilms();
    }

    void ShowFilms()
    {
        unfinished = Stage.Shared<UnfinishedFilms>().OwnCount;
        var films = PlayRecordValue.All().FindAll(film => film.IsOwn);
        noPlayRecord.Active = films.Count == 0;
        // An empty list says something else while a film is still being made.
        noPlayRecord.Require<Text>("Text").Value = StrRes.GetText(unfinished > 0 ? "995641" : "995652");
        foreach (var (row, film) in videoItemContent.CopyFirstChild(films.Count).Zip(films))
            ShowFilm(row, film);

        // Until then all rows lie in one place, in view.
        Layout.Rebuild(videoItemContent);
    }

    void ShowFilm(Node row, PlayRecordValue film)
    {
        row.Require<Text>("SongName").Value = film.songName;
        row.Require<Text>("Author").Value = film.author;
        // Films of this year show day and time, older ones the year instead of the time.
        var format = film.FilmedAt.Year == Clock.Now.Year ? "MM 月 dd 日  HH:mm" : "yyyy 年 MM 月 dd 日";
        row.Require<Text>("Time").Value = film.FilmedAt.ToString(format, CultureInfo.InvariantCulture);
        row.Require<Button>("PlayButton").OnClick.SafeAddListener(() =>
        {
            // The panel has to be there before the message, because it starts listening in its
            // OnCreate.
            app.canvasManager.PushPanel(VeskPanel.ScreenRecordingSharePanel);
            _ = new PlayRecordMessage(film);
        });
        row.Require<Button>("DeleteButton").OnClick.SafeAddListener(() => MessageBox.Confirm(DeleteFilmText, () =>
        {
            // If the file can't be deleted, the row and the upload stay.
            if (!film.Delete())
                return;
            // An empty path means that the film was never uploaded, so there is nothing to delete
            // on the server.
            if (film.sharedPath != "")
                new Http_DeleteUpload { userId = ServerInterface.getUserId(), link = film.sharedPath }.Send();

            // A film that came meanwhile has moved the others on.
            var shown = videoItemContent.Children.FirstOrDefault(one => one.Require<VideoPlayer>("songBg").Url == film.FilmPath);
            if (shown != null)
                CutOut(shown);
        }));
        row.Require<VideoPlayer>("songBg").Url = film.FilmPath;
    }

    /// <summary>The frame falls out of the strip, which then closes up.</summary>
    void CutOut(Node row)
    {
        var frame = row.Require<Pose>();
        row.TweenValue(0, 1, FallSeconds, share => frame.Shift = new(0, -FallHeight * share)).Ease(Ease.InQuad).OnComplete(() =>
        {
            // The row is used again for another film and must stand in its place by then.
            frame.Shift = Vector2.Zero;

            // The last row goes, and all others keep their pictures.
            row.MoveToFront();
            ShowFilms();
        });
    }
}
