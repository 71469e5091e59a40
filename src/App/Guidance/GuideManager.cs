/*
 * Turns the instrument and grade of the moment into one progress key, then asks UserManager
 * whether that key is pending or marks it as done. The question and the mark both go through
 * Choose, so a guide ends only when its Set call gets the same keys and mode as its Get call.
 * Steps that differ by instrument alone are held as KeySet values, which build their keys from a
 * stem. Apart from these static calls, an instance holds one runner, which is made on first use
 * and again after it was destroyed.
 */
namespace Vesk.App.Guidance;

/// <summary>Tells which guides the learner has yet to see with the current instrument and grade, and owns their runner.</summary>
[Scriptable]
public sealed class GuideManager : Component
{
    /// <summary>Is never written, so a step with this key stays pending.</summary>
    const string Unknown = "unknown";

    const string SelectPrimary = "tallyoGuideNewMovieSelectPrimary";
    const string SelectIntermediate = "tallyoGuideNewMovieSelectIntermediate";

    /// <summary>
    /// With Guitar this asks about tuner1 and tunerGuideGuitar, and finishing marks only
    /// tunerGuideGuitar.
    /// </summary>
    static readonly KeySet Tuner = new("tunerGuide", OldKey: "tuner1");
    static readonly KeySet TunerNewMovie = new("tunerGuideNewMovie", OldKey: "tunerHint");
    static readonly KeySet TunerTeacher = new("tunerGuideTeacher");
    static readonly KeySet PracticeTeacher = new("practiceGuideTeacher");
    static readonly KeySet FirstSong = new("practice", OldKey: "practice1");
    static readonly KeySet FirstSongFinish = new("practiceFinish", MusicalityKey: Unknown);

    /// <summary>
    /// May still hold a destroyed runner, so read it through LiveItem.
    /// </summary>
    GuideItem? guideItem;

    public enum GuideSettingMode
    {
        /// <summary>
        /// Takes guitar's keys from define1 and define2 and ukulele's from define3 and define4,
        /// primary first.
        /// </summary>
        Both = 0,
        Instrument = 1,
        CourseGrade = 2,
    }

    /// <summary>The runner, made anew once a guide has ended it; never keep it.</summary>
    public GuideItem GuideItem => LiveItem ?? (guideItem = InstantiateItem());

    public bool IsGuideItemExist => LiveItem != null;

    /// <summary>The runner, for those who only have something to tell it if there is one.</summary>
    public GuideItem? LiveItem => guideItem is { IsDestroyed: false } ? guideItem : null;

    /// <summary>
    /// Makes another runner at each call and does not keep it; the GuideItem property is what
    /// stores one for reuse.
    /// </summary>
    public static GuideItem InstantiateItem() =>
        VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/Guide/GuideItem", Stage.Current.Root.SearchTag("Canvas"))
            .Require<GuideItem>();

    /// <summary>
    /// Both keys must be pending: a step recorded under oldDefine counts as taken whatever the
    /// newer key says. An empty oldDefine skips that half.
    /// </summary>
    public static bool GetGuide(
        string define1, string define2, string define3, string define4, string defineMusicality, GuideSettingMode mode,
        string oldDefine) =>
        (oldDefine == "" || IsPending(oldDefine))
        && IsPending(Choose(define1, define2, define3, define4, defineMusicality, mode));

    public static bool GetGuideInstrument(string guitarDefine, string ukuleleDefine, string musicalityDefine, string oldDefine) =>
        GetGuide(guitarDefine, ukuleleDefine, "", "", musicalityDefine, GuideSettingMode.Instrument, oldDefine);

    public static bool GetGuideCourseGrade(string primaryDefine, string intermediateDefine, string oldDefine) =>
        GetGuide(primaryDefine, intermediateDefine, "", "", "", GuideSettingMode.CourseGrade, oldDefine);

    /// <summary>
    /// Instrument and grade are read at the moment of this call, so a change of either since the
    /// question can mark a different key.
    /// </summary>
    public static void SetGuide(
        string define1, string define2, string define3, string define4, string defineMusicality, GuideSettingMode mode) =>
        MarkDone(Choose(define1, define2, define3, define4, defineMusicality, mode));

    public static void SetGuideInstrument(string guitarDefine, string ukuleleDefine, string musicalityDefine) =>
        SetGuide(guitarDefine, ukuleleDefine, "", "", musicalityDefine, GuideSettingMode.Instrument);

    public static void SetGuideCourseGrade(string primaryDefine, string intermediateDefine) =>
        SetGuide(primaryDefine, intermediateDefine, "", "", "", GuideSettingMode.CourseGrade);

    /// <summary>Whether the learner has yet to take that step; false while nobody is signed in.</summary>
    public static bool IsPending(string key) => UserManager.Instance?.me?.CheckNavigation(key) == true;

    /// <summary>
    /// Does nothing while there is no UserManager.
    /// </summary>
    public static void MarkDone(string key) => UserManager.Instance?.SetUserNavigationProgress(key);

    public static bool GetTuner() => Tuner.IsPending;

    public static void SetTuner() => Tuner.Finish();

    public static bool GetTunerNewMovie() => TunerNewMovie.IsPending;

    public static void SetTunerNewMovie() => TunerNewMovie.Finish();

    public static bool GetTunerTeacher() => TunerTeacher.IsPending;

    public static void SetTunerTeacher() => TunerTeacher.Finish();

    public static bool GetPracticeTeacher() => PracticeTeacher.IsPending;

    public static void SetPracticeTeacher() => PracticeTeacher.Finish();

    public static bool GetPractice() => FirstSong.IsPending;

    public static void SetPractice() => FirstSong.Finish();

    public static bool GetPracticeFinish() => FirstSongFinish.IsPending;

    public static void SetPracticeFinish() => FirstSongFinish.Finish();

    /// <summary>
    /// The same pair stands for guitar and ukulele, so a choice made with one counts for the other
    /// in the same grade.
    /// </summary>
    public static bool GetTallyoGuideNewMovieSelect() =>
        GetGuide(SelectPrimary, SelectIntermediate, SelectPrimary, SelectIntermediate, Unknown, GuideSettingMode.Both, "");

    public static void SetTallyoGuideNewMovieSelect() =>
        SetGuide(SelectPrimary, SelectIntermediate, SelectPrimary, SelectIntermediate, Unknown, GuideSettingMode.Both);

    /// <summary>
    /// CourseGrade has to come first, or the Musicality case would take its grade questions too. In
    /// Both mode, Ukulele with the intermediate grade gives define4.
    /// </summary>
    static string Choose(
        string define1, string define2, string define3, string define4, string musicality, GuideSettingMode mode) =>
        (mode, GlobalData.CurrentInstrument) switch
        {
            (GuideSettingMode.CourseGrade, _) => ByGrade(define1, define2),
            (_, Instrument.Musicality) => musicality,
            (GuideSettingMode.Instrument, Instrument.Guitar) => define1,
            (GuideSettingMode.Instrument, Instrument.Ukulele) => define2,
            (GuideSettingMode.Both, Instrument.Guitar) => ByGrade(define1, define2),
            (GuideSettingMode.Both, Instrument.Ukulele) => ByGrade(define3, define4),
            _ => "",
        };

    /// <summary>
    /// Primary wins if both flags hold; with neither the key is empty.
    /// </summary>
    static string ByGrade(string primary, string intermediate) =>
        GlobalData.IsPrimary ? primary : GlobalData.IsIntermediate ? intermediate : "";

    /// <param name="OldKey">What earlier releases recorded for the same step; it is only read.</param>
    sealed record KeySet(string Stem, string OldKey = "", string MusicalityKey = "")
    {
        public bool IsPending => GetGuideInstrument($"{Stem}Guitar", $"{Stem}Ukulele", MusicalityKey, OldKey);

        /// <summary>
        /// Leaves the other instrument's key untouched, so the guide can still be pending there.
        /// </summary>
        public void Finish() => SetGuideInstrument($"{Stem}Guitar", $"{Stem}Ukulele", MusicalityKey);
    }
}
