using Vesk.App.Learning;
using Vesk.App.Social;

namespace Vesk.App.Worlds;

/// <summary>What stands beside a course's lessons: the leaderboard of the song in focus, or how a video is liked.</summary>
public sealed class CourseInfo : VeskElement
{
    VeskLesson? shown;
    string courseId = "";
    bool isWatching;

    /// <summary>The server has said how often a video was watched.</summary>
    public event Action? VideoChanged;

    Node rankInfo => Node["rankInfo"];

    Node videoInfo => Node["videoInfo"];

    /// <summary>Asks anew only for another lesson, and keeps what it shows until the reply is there.</summary>
    public void Show(VeskLesson lesson, string courseId)
    {
        if (shown?.id == lesson.id)
            return;
        shown = lesson;
        this.courseId = courseId;
        if (lesson is VeskSong)
        {
            new Http_leaderboardOfOnePractice
            {
                userId = ServerInterface.getUserId(), practiceId = lesson.id, latitude = "31", longitude = "121",
            }.Send(reply => WhenShown(lesson, () => InitRank(reply)), () => Forget(lesson));
        }
        else if (lesson is VeskVideo video)
        {
            StatsOf(video).setOnFailure(() => Forget(video)).send();
            ShowStill(video);
        }
    }

    protected override void OnCreate() => Node.HideAllChildren();

    protected override void Update()
    {
        var hasWatched = isWatching;
        isWatching = FullScreenVideo.Current != null;
        if (hasWatched && !isWatching && shown is VeskVideo video)
            StatsOf(video).send();
    }

    HttpRequest StatsOf(VeskVideo video) => HttpRequest.Get("/course/newestVideoStats")
        .set("userId", ServerInterface.getUserId()).set("lessonId", video.id).set("courseId", courseId)
        .setOnResponse(reply => WhenShown(video, () =>
        {
            video.playTimes = reply["payload"]["playTimes"].AsInt;
            video.liked = reply["payload"]["liked"].AsBool;
            video.likes = Math.Max(reply["payload"]["likes"].AsInt, 0);
            InitVideoInfo(video);
            VideoChanged?.Invoke();
        }));

    void ShowStill(VeskVideo video)
    {
        var still = videoInfo.Require<VideoPlayer>("Still");
        still.Close();
        HttpRequest.Get("standIn/videoStill").set("staticFileId", video.id).setOnResponse(reply => WhenShown(video, () =>
        {
            if (reply["payload"]["protectedUrl"].Text is not { Length: > 0 } address)
                return;
            still.Url = address;
            still.Time = reply["payload"]["second"].AsFloat;
            still.Prepare();
        })).send();
    }

    void WhenShown(VeskLesson lesson, Action show)
    {
        if (!IsDestroyed && shown == lesson)
            show();
    }

    // Nothing of the lesson before stays beside this one, which is asked about again once it gets the focus.
    void Forget(VeskLesson lesson) => WhenShown(lesson, () =>
    {
        Node.HideAllChildren();
        shown = null;
    });

    void InitRank(Json_leaderboardOfOnePractice data)
    {
        Node.ActiveOnly(rankInfo.Name);
        rankInfo.Require<Text>("_playTimes").Value = StrRes.Format("100103", data.playTimes);
        rankInfo.Require<ScrollView>("Scroll View").VerticalPosition = 1;
        rankInfo["NoOne"].Active = data.leaderboard.Count == 0;
        var degree = RankItem.DegreeOf(shown);
        foreach (var (row, entry) in rankInfo["Content"].CopyFirstChild(data.leaderboard.Count).Zip(data.leaderboard))
            row.Require<RankItem>().Init(entry, degree);
        var own = rankInfo.Require<RankItem>("_myRank");
        var ranking = data.userRanking;
        own.InitOwn(ranking.realRank, ranking.highestScore, degree);
        own.Node["_notInRank"].Active = ranking.rank == "-1";
        own.Node["_rank"].Active = ranking.rank != "-1";
    }

    void InitVideoInfo(VeskVideo video)
    {
        Node.ActiveOnly(videoInfo.Name);
        videoInfo.Require<Text>("title").Value = video.chineseName;
        videoInfo.Require<Text>("_playTimes").Value = StrRes.Format("100104", video.playTimes);
        videoInfo.Require<Text>("_description").Value = video.description;
        videoInfo.Require<Button>("like/toggle").OnClick.SafeAddListener(() => SwitchLike(video));
        ShowLikes(video);
    }

    /// <summary>Like the heart of a song it changes at the tap, and the server hears of it when it can.</summary>
    void SwitchLike(VeskVideo video)
    {
        video.likes += video.liked ? -1 : 1;
        video.liked = !video.liked;
        ShowLikes(video);
        HttpRequest.Post("course/videoLikeSwitch")
            .set("userId", ServerInterface.getUserId()).set("lessonId", video.id).set("liked", video.liked)
            .mustArrive().setOnError(_ => { }).send();
    }

    void ShowLikes(VeskVideo video)
    {
        videoInfo["like/toggle"].ActiveOnly(video.liked ? "_like" : "_noLike");
        videoInfo.Require<Text>("_likeNumber").Value = $"{video.likes}";
    }
}
