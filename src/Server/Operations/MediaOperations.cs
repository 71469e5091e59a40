/*
 * Hands out lesson files as bytes and videos as signed addresses with a limited lifetime, and
 * keeps likes and watched guides. Requests that name a video by id go through NamedVideo, which
 * also resolves the sample video. Likes belong to a lesson, whereas guide marks are set on the
 * video's id.
 */
namespace Vesk.Server;

/// <summary>Lesson files and videos, and what learners do with videos.</summary>
static class MediaOperations
{
    /// <summary>
    /// Used when a request gives no expTime, and as the fixed lifetime of stills and renewed
    /// addresses.
    /// </summary>
    const int DefaultMinutes = 30;
    /// <summary>
    /// One day, 1440 minutes, as the upper limit for expTime.
    /// </summary>
    const int MaxMinutes = 24 * 60;

    public static IEnumerable<Operation> All =>
    [
        Operation.Get("staticFile/downloadStaticFileE", Download),
        Operation.Get("staticFile/videoWithProtectedURL", SignVideo),
        Operation.Get("standIn/renewVideoAddress", RenewVideo),
        Operation.Get("standIn/videoStill", SignStill),
        Operation.Get("course/newestVideoStats", VideoStats),
        Operation.Post("course/videoLikeSwitch", SwitchLike),
        Operation.Command("course/readGuide", call => call.Learner.Marks.Set(Mark.WatchedGuide, NamedVideo(call).Id)),
    ];

    static Reply Download(Call call)
    {
        var bytes = call.Backend.Media.ReadLessonFile(call.Request.Required("staticFileId")) ?? throw Refusal.NotFound("file");
        // Works on the array itself, so it has to run before the reply is sent with that same
        // array.
        LessonFileCodec.Apply(call.Backend.Keys.FileKey, bytes);
        return new Reply(200, bytes, "application/octet-stream");
    }

    static Video NamedVideo(Call call)
    {
        var id = call.Request.Required("staticFileId");

        // The sample is a show of the learner's own instrument. Musicality has none, and shows the guitar's.
        var ownShow = id == Worlds.SampleVideoId ? call.World.SongBook.Shows.FirstOrDefault() : null;
        // Without a show of its own, a sample request falls through to the general search by id.
        return ownShow?.Video ?? call.Worlds.FindVideo(id) ?? throw Refusal.NotFound("video");
    }

    /// <summary>
    /// Takes the first world that knows the mode. A missing field and an unknown mode both give
    /// null, so the caller can try the next field.
    /// </summary>
    static Video? VideoFor(Call call, string modeField) => call.Request[modeField] is { } mode
        ? call.Worlds.All.Select(world => world.VideoModes.GetValueOrDefault(mode)).FirstOrDefault(video => video is not null)
        : null;

    static object SignVideo(Call call)
    {
        // A given id wins over the modes, and the tuner's mode over navigation. Part applies to
        // the navigation video alone. An unknown id is refused, but an unknown mode leads to an
        // empty address.
        var video = call.Request["staticFileId"] is not null
            ? NamedVideo(call)
            : VideoFor(call, "tunerVideoMode") ?? VideoFor(call, "navigationVideoMode")?.Part();
        var lifetime = TimeSpan.FromMinutes(call.Request.Integer("expTime", 1, MaxMinutes, DefaultMinutes));
        return new { protectedUrl = video is null ? "" : SignedVideos.AddressOf(call.Backend, video, lifetime) };
    }

    static object SignStill(Call call)
    {
        var video = NamedVideo(call);
        return new
        {
            protectedUrl = SignedVideos.StillOf(call.Backend, video, TimeSpan.FromMinutes(DefaultMinutes)),
            second = call.Backend.Media.StillOf(video),
        };
    }

    static object RenewVideo(Call call)
    {
        var address = call.Request.Required("protectedUrl");
        var lifetime = TimeSpan.FromMinutes(DefaultMinutes);
        // Renew signals an address it cannot renew with null, which becomes a refusal.
        return new { protectedUrl = SignedVideos.Renew(call.Backend, address, lifetime) ?? throw Refusal.NotFound("video") };
    }

    static object VideoStats(Call call)
    {
        var lesson = call.Lesson("lessonId");
        return new
        {
            playTimes = call.PlayTimes(lesson),
            liked = call.Has(Mark.Like, lesson),
            likes = call.Likes(lesson),
        };
    }

    static object SwitchLike(Call call)
    {
        var lesson = call.Lesson("lessonId");
        // Fields are evaluated in written order, so the switch happens before the likes are
        // counted.
        return new { liked = call.Switch(Mark.Like, lesson, "liked"), likes = call.Likes(lesson) };
    }
}
