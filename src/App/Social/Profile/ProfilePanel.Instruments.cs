/*
 * Switches the learner's instrument from the wall. A click goes to Choose, which notes the
 * instrument in coming and asks for the content server; StartDownload then fetches the modules,
 * and SelectInstrument shows the page anew behind a splash. WaitLoadingCor takes the splash away
 * once the requests sent through Await are answered or the time is up. The field coming joins
 * these steps: while it is set further clicks are ignored, and the callbacks of an update compare
 * it with their own instrument before they touch the page.
 */
using System.Collections;
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.App.Social;

// The instruments on the wall. Another one first brings its content, then changes the page, and behind it all worlds.
public sealed partial class ProfilePanel
{
    const string StartAgainText = "100051";
    /// <summary>
    /// Width of the bar at full progress; a progress of 0.5 makes it 704 wide.
    /// </summary>
    const float _imgLength = 1408;
    const float BarEasing = 0.3f;
    const float RetryDelay = 2;
    /// <summary>
    /// Upper limit for the splash, so that a request without an answer or a failure can't keep the
    /// page covered.
    /// </summary>
    const double LongestWait = 20;
    const string SwitchSplash = "default";

    /// <summary>
    /// Set when the page opens and kept through later switches, so going to another instrument and
    /// back counts as not switched.
    /// </summary>
    Instrument instrumentOnEnter;
    /// <summary>
    /// The instrument whose button is off. It can lag behind GlobalData.CurrentInstrument, which is
    /// what OnResume looks for.
    /// </summary>
    Instrument shownInstrument;
    Node download = null!;
    Node progressRT = null!;
    float _targetProgress;
    float _currProgress;
    /// <summary>
    /// Turns true as soon as one file of an update ends in the script's file name; SelectInstrument
    /// then asks the learner to start the app again.
    /// </summary>
    bool _restartOnUpdate;
    Instrument? coming;
    int awaitedReplies;

    public void GuitarBtn_Click() => Choose(Instrument.Guitar);

    public void UkuleleBtn_Click() => Choose(Instrument.Ukulele);

    public void KeyboardBtn_Click() => Choose(Instrument.Keyboard);

    public void Musicality_Click() => Choose(Instrument.Musicality);

    /// <summary>What still arrives is stored, but changes no instrument.</summary>
    public void LeaveDownload()
    {
        StopRoutine(nameof(UpdateProgress));
        download.Active = false;
        // With null, IsAwaited fails for the update that is still running, and Choose takes clicks
        // again.
        coming = null;
    }

    public void OnBackClick() => InstrumentSwitcher.SwitchInstrument(handleProfilePanel: true);

    /// <summary>
    /// A page in front may have stopped the music, or chosen another instrument and then failed to go on to its worlds.
    /// </summary>
    public override void OnResume()
    {
        base.OnResume();
        // SelectInstrument starts the music itself, so the music has to be started here just for
        // an unchanged instrument.
        if (shownInstrument != GlobalData.CurrentInstrument)
            SelectInstrument(GlobalData.CurrentInstrument);
        else
            app.audioManager.PlayMusic();
    }

    /// <summary>Makes the instrument current, whose content is there, and shows the page anew.</summary>
    public void SelectInstrument(Instrument instrument)
    {
        app.canvasManager.SetLoadingSplash(true, SwitchSplash);
        DisposeEffict();
        // Has to come before ShowAsCurrent overwrites shownInstrument, or the old button would
        // stay off.
        ButtonOf(shownInstrument).SetStateImmediately(false);
        InstrumentSwitcher.SelectInstrument(instrument, CourseGrade.Null);
        GlobalData.isSwitchedInstrument = instrument != instrumentOnEnter;
        // Switching the button on the wall also calls RefreshTheme, which reads the current
        // instrument; hence it follows InstrumentSwitcher.
        ShowAsCurrent(instrument);
        GetUserProfile();
        LoadUserPerformance_PracticeTime();
        LoadUserPerformance_MusicCell();
        // GetUserProfile has raised awaitedReplies by now. Started before the requests, the wait
        // could find zero and lift the splash too early.
        StartRoutine(WaitLoadingCor());
        UpdateCouraeGradeText();
        PlayMusic();
        if (_restartOnUpdate)
            MessageBox.Tell(StartAgainText, MessageBox.ConfirmText).SetRightButtonAction(Stage.Quit);
    }

    /// <summary>Sends a request of the page. After a switch, the page waits for its answer or its failure.</summary>
    void Await<S>(HttpOperate<S> request, Action<S> onReply) where S : class, new()
    {
        awaitedReplies++;
        request.Send(reply =>
        {
            // Counted down before onReply, which may send a further request: the profile's reply
            // loads the teaching assistant, so the count goes from 1 to 0 and back to 1 within one
            // call.
            awaitedReplies--;
            onReply(reply);
        }, () => awaitedReplies--);
    }

    void InitInstrumentsUI()
    {
        download = Node["_download"];
        progressRT = download["_fk"];
        download.Active = false;
        Node["musicalityBtn"].Active = Node["keyboardBtn"].Active = AppConst.IsRegion_CN;
        ShowAsCurrent(GlobalData.CurrentInstrument);
    }

    void ShowAsCurrent(Instrument instrument)
    {
        shownInstrument = instrument;
        ButtonOf(instrument).SetStateImmediately(true);
    }

    /// <summary>
    /// Relies on the buttons on the wall being named after the instrument's module, with "Btn"
    /// behind it.
    /// </summary>
    InstrumentBtn ButtonOf(Instrument instrument) => Node.Require<InstrumentBtn>($"{Module.Of(instrument)}Btn");

    void Choose(Instrument instrument)
    {
        if (coming != null || instrument == GlobalData.CurrentInstrument)
            return;
        // Set before anything is sent, so a second click finds it and returns. WaitLoadingCor,
        // LeaveDownload or a failed request clears it.
        coming = instrument;
        var info = TallyoInfo.GetInstance();
        info.AddTallyoInfo(TallyoKey.SelectInstrument, InstrumentFunnel, "选择乐器", $"{instrument}");
        info.SendTallyo(TallyoKey.SelectInstrument);
        new LogRequest("SwitchInstrument").set("target", instrument).send();
        TallyoSender.Send_Click($"SwitchInstrument-{instrument}");
        if (instrument == Instrument.Musicality)
            StopGuideEffect();
        DownloadAndSwitchBg(instrument);
    }

    void DownloadAndSwitchBg(Instrument instrument)
    {
        // Without updates there is nothing to fetch, and the switch happens within the click.
        if (!UConfig.EnableUpdate)
        {
            SelectInstrument(instrument);
            return;
        }
        HttpRequest.Get("systemConfig/findCOSBundle").enableMask(true)
            .setOnFailure(() => coming = null)
            .setOnResponse(reply =>
            {
                if (!IsDestroyed)
                    StartDownload(UConfig.ContentServer(reply["payload"]["link"].Text), instrument);
            })
            .send();
    }

    void StartDownload(string bundleServer, Instrument instrument)
    {
        _restartOnUpdate = false;
        _targetProgress = _currProgress = progressRT.Width = 0;
        // False once the page is gone, the download was left or another instrument was chosen.
        bool IsAwaited() => !IsDestroyed && coming == instrument;
        new HotUpdater().SetServer(bundleServer).SetModules(Module.Base, "common", Module.Of(instrument))
            .SetOnStartOne(path => _restartOnUpdate |= path.EndsWith(UConfig.LuaScriptFileName, StringComparison.Ordinal))
            .SetOnNetFail(error =>
            {
                CrashReport.Post($"profile下载资源错误！！！！！！{error}");
                Logger.Log("hotupdate", $"down load error:{error}");
                // The update goes on after the delay even if nobody waits for it any longer.
                HotUpdater.Resume(RetryDelay);
                // Whoever has to wait for the server can go back.
                if (IsAwaited() && !download.Active)
                    ShowDownload(instrument);
            })
            .SetOnTotalSize(size =>
            {
                // A size of 0 means nothing to fetch: the bar stays hidden and the completion
                // switches directly.
                if (size > 0 && IsAwaited())
                    ShowDownload(instrument);
            })
            .SetOnProgress(progress => _targetProgress = progress)
            .SetOnWriteFileException(_ =>
            {
                if (!IsAwaited())
                    return;
                LeaveDownload();
                MessageBox.Tell(Disk.NotSavedText);
            })
            .SetOnComplete(() =>
            {
                // The files have changed whether or not the page still waits, so the manifest is
                // read again before that question.
                ResLoader.LoadManifest();
                if (!IsAwaited())
                    return;
                // LeaveDownload would also clear coming, which has to stay set until
                // WaitLoadingCor has lifted the splash.
                StopRoutine(nameof(UpdateProgress));
                download.Active = false;
                SelectInstrument(instrument);
            })
            .Start();
    }

    void ShowDownload(Instrument instrument)
    {
        download.Active = true;
        download["Chosen"].ActiveOnly($"_{Module.Of(instrument)}");
        download["Traveller"].ActiveOnly($"_{Module.Of(instrument)}");
        // A network failure may have shown the bar before the size is known; restarting keeps a
        // single routine on it.
        RestartRoutine(UpdateProgress());
    }

    IEnumerator UpdateProgress()
    {
        while (true)
        {
            if (_currProgress < _targetProgress)
            {
                // Covers 30 percent of the remaining way per frame: towards 1 it goes 0.3, 0.51,
                // 0.657. The loop has no end of its own and runs until the routine is stopped.
                _currProgress = float.Lerp(_currProgress, _targetProgress, BarEasing);
                progressRT.Width = _currProgress * _imgLength;
            }
            yield return null;
        }
    }

    IEnumerator WaitLoadingCor()
    {
        var end = Clock.Time + LongestWait;
        yield return Wait.Until(() => awaitedReplies == 0 || Clock.Time > end);
        app.canvasManager.SetLoadingSplash(false, SwitchSplash);
        coming = null;
        ButtonOf(GlobalData.CurrentInstrument).Node.Require<Arrival>().Begin();
        ShowWayOn();
    }

    void GetUserProfile() => Await(new Http_profile { token = UserManager.StoredToken }, data =>
    {
        if (data._id == "" || Me is not { } me)
            return;
        LoadTeachingAssistant();
        me.SetData(data);
        // The user's data is kept even if the page has closed meanwhile; just the texts below need
        // the page.
        if (IsDestroyed)
            return;
        SetPurchasedBtnState();
        txt_userLevel.Value = me.MyLevel?.chineseName ?? "";
    });

    void LoadTeachingAssistant() =>
        Await(new Http_TeachingAssistant { userId = ServerInterface.getUserId() }, data =>
        {
            Me?.SetData(data);
            GlobalData.teachingAssistantWxId = data.wechat;
        });
}
