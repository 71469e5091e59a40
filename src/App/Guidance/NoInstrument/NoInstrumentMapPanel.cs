namespace Vesk.App.Guidance;

/// <summary>
/// What a learner can do without an instrument: watch, listen and train the ear. It opens after the first song.
/// </summary>
public sealed class NoInstrumentMapPanel : LuaPanel
{
    const string SampleVideo = "5f0d35a08a647f7969833a99";

    string TypedVideo => Node.Require<InputField>("InputField").Text is not "" and var id ? id : SampleVideo;

    // The script isn't told.
    public override void OnClose() { }

    public void PlayFitted() => PlayVideo(TypedVideo, PictureFit.Contain);

    public void PlayFilling() => PlayVideo(TypedVideo, PictureFit.Cover);

    public void PlayVideo(string id, PictureFit fit)
    {
        if (id == "")
            return;
        Node.GetBelow<Gramophone>()?.Stop();
        new Http_videoWithProtectedURL { staticFileId = id }.Send(reply =>
        {
            Logger.Log("video", $"videoUrl:{reply.protectedUrl}");
            FullScreenVideo.Open(reply.protectedUrl, fit);
        });
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (!AppConst.IsRegion_CN)
            TakeOutMusicality();
    }

    // Elsewhere the profile doesn't have it either: nobody would find the way back.
    void TakeOutMusicality()
    {
        var listen = Node["Listen"];
        var trainEar = Node["TrainEar"];
        trainEar.Active = false;
        listen.OffsetMax = trainEar.OffsetMax;
    }
}
