using System.Text.RegularExpressions;
using Vesk.App.Account;

namespace Vesk.Drive;

public sealed partial class Driver
{
    static readonly string[] GuideSteps =
    [
        "flow1", "flowMusicality", "studymap1", "playmap1", "practicemap1", "tuner1", "tunerHint", "manuaTuning",
        "studyMapGift", "firstshare", "practice1", "practicemode1", "MAXFAILEDpracticemode",
        .. Enumerable.Range(2, 6).SelectMany(guide => new[] { $"practice{guide}", $"upractice{guide}" }),
    ];

    /// <summary>Whether learners who sign up from now on get the guides of the first hour.</summary>
    public void UseGuides(bool areOn) => Server.Backstage.SpareNewLearners(areOn ? [] : GuideSteps);

    /// <summary>
    /// Leads from a first start to the board of the ways to sign in, with the terms accepted. Starts the app if need be.
    /// </summary>
    public void ReachLoginBoard(Instrument instrument = Instrument.Guitar)
    {
        if (!IsRunning)
            Start();
        Tap($"_instruments/_{instrument.ToString().ToLowerInvariant()}");
        Tap("AppStartPushPanel/ok");
        AcceptTerms();
    }

    public void AcceptTerms()
    {
        if (!Wait("Consent").Require<Toggle>().IsOn)
            Tap("Consent/Box");
    }

    /// <summary>Leads from a first start to a signed-in visitor, for whom all guides are done unless asked for.</summary>
    public void SignIn(Instrument instrument = Instrument.Guitar, bool withGuides = false)
    {
        ReachLoginBoard(instrument);
        UseGuides(withGuides);
        Tap("_thirdParties/visitor");
        WaitSignedIn();
    }

    /// <summary>Leads from a first start to the home screen, once its entries have come in.</summary>
    public void ReachHome(Instrument instrument = Instrument.Guitar)
    {
        SignIn(instrument);
        Wait("TopPanel");
        Run(2);
    }

    public VeskUser WaitSignedIn()
    {
        WaitUntil(() => UserManager.Instance is { IsSignedIn: true }, "the sign-in");
        return UserManager.Instance!.me!;
    }

    /// <summary>Reads the code in the text message on the screen and types it into the field that was tapped.</summary>
    public void TypeSmsCode() => Type(Regex.Match(TextOf("SmsNotice/Banner/Message"), "[0-9]{6}").Value);
}
