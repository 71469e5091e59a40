using System.Runtime.CompilerServices;

namespace Vesk.App.Framework;

/// <summary>The learning state of the run: instrument, grade, installed content, and the flags that screens share.</summary>
[Scriptable]
public static partial class GlobalData
{
    const string InstrumentKey = "currInstrument14";
    const string StringsKey = "currStrings";
    const string ModulesKey = "modules1";

    static State Run => Stage.Current.Shared<State>();

    public static Instrument CurrentInstrument
    {
        get => Run.Instrument;
        set
        {
            Run.Instrument = value;
            if (!installedModules.Contains(Module.Of(value)))
                installedModules.Add(Module.Of(value));
        }
    }

    public static CourseGrade CurrentCourseGrade
    {
        get => Run.Grade;
        set
        {
            CourseGradeUtility.SetUserLevel(value);
            Run.Grade = value;
        }
    }

    /// <summary>The content modules on this device; only these are kept up to date.</summary>
    public static List<string> installedModules => Run.Modules;

    /// <summary>The user's experiment assignments, which every request reports.</summary>
    public static JsonTree experiment { get => Run.Experiment; set => Run.Experiment = value; }

    public static bool IsGuitar => CurrentInstrument == Instrument.Guitar;
    public static bool IsUkulele => CurrentInstrument == Instrument.Ukulele;
    public static bool IsMusicality => CurrentInstrument == Instrument.Musicality;
    public static bool IsKeyboard => CurrentInstrument == Instrument.Keyboard;
    public static bool IsPrimary => CurrentCourseGrade == CourseGrade.Primary;
    public static bool IsIntermediate => CurrentCourseGrade == CourseGrade.Intermediate;
    public static bool CheckShowGift => false;

    /// <summary>The instrument's name as the learner reads it.</summary>
    public static string CurrentInstrumentName => NameOf(CurrentInstrument);

    public static string NameOf(Instrument instrument) => instrument switch
    {
        Instrument.Guitar => StrRes.GetText("301319"),
        Instrument.Ukulele => StrRes.GetText("301320"),
        Instrument.Musicality => StrRes.GetText("10"),
        Instrument.Keyboard => StrRes.GetText("990001"),
        _ => "",
    };

    public static string StudyPlanName
    {
        get
        {
            var name = CurrentInstrument switch
            {
                Instrument.Guitar => "TestStudyPlan01",
                Instrument.Ukulele => "UkuleleStudyPlan01",
                Instrument.Keyboard => "KeyboardStudyMapPrimaryDegree",
                _ => "",
            };
            if (name == "")
                AppLog.Error("New instrument Need a Plan, Get it from the server!");
            return name;
        }
    }

    public static void ReadPrefs()
    {
        CurrentInstrument = (Instrument)StoredSettings.GetInt(InstrumentKey, (int)Instrument.Null);
        installedModules.AddRange(StoredSettings.GetString(ModulesKey, Module.Base).Split(','));
    }

    /// <summary>Keeps the instrument for this installation and for the account that is signed in.</summary>
    public static void WritePrefs()
    {
        StoredSettings.SetInt(InstrumentKey, (int)CurrentInstrument);
        StoredSettings.SetString(ModulesKey, string.Join(',', installedModules));
        if (ServerInterface.getUserId() is not { Length: > 0 } learner)
            return;
        if (IsOffered(InstrumentOf(learner)))
            StoredSettings.SetInt(InstrumentKey + learner, (int)CurrentInstrument);
        if (IsGuitar || IsUkulele)
            StoredSettings.SetInt(StringsKey + learner, (int)CurrentInstrument);
    }

    /// <summary>The learner's instrument, or the one before keyboard or musicality; the guitar if there was none.</summary>
    public static Instrument StringInstrument => IsGuitar || IsUkulele
        ? CurrentInstrument
        : (Instrument)StoredSettings.GetInt(StringsKey + ServerInterface.getUserId(), (int)Instrument.Guitar);

    /// <summary>Whether the account has used an instrument on this installation.</summary>
    public static bool KnowsInstrumentOf(string learner) => StoredSettings.HasKey(InstrumentKey + learner);

    /// <summary>Brings back the instrument that the account used last, of those that this region has.</summary>
    public static void RestoreInstrumentOf(string learner)
    {
        var own = InstrumentOf(learner);
        if (!IsOffered(own))
            own = (Instrument)StoredSettings.GetInt(StringsKey + learner, (int)CurrentInstrument);
        if (own != CurrentInstrument && IsOffered(own))
            CurrentInstrument = own;
    }

    public static void ClearInstrument() => StoredSettings.DeleteKey(InstrumentKey);

    /// <summary>The grade is stored when it is set; what remains is to have the study plan loaded again.</summary>
    public static void WriteCourseGradePrefs() => UserManager.Instance?.plan.needRefresh = true;

    public static bool CategoryIsPlay(string? category) => category == "Play";

    /// <summary>Turns a tag such as "Primary-Level3" into its label.</summary>
    public static string GetLvStr(string tagName)
    {
        if (tagName.Split('-') is [var grade, var level, ..])
            return (grade == "Primary" ? "初级 " : "中级 ") + level.Replace("Level", "Lv");
        AppLog.Info("字符格式有问题");
        return "字符串格式不对";
    }

    /// <summary>The archive of data tables, which is held for the run.</summary>
    public static Archive? GetDataBundle() => ResLoader.GetDataBundle();

    /// <summary>A JSON table of the data archive.</summary>
    public static JsonTree ReadData(string asset) => JsonTree.Parse(GetDataBundle()?.Load<TextAsset>(asset)?.Text);

    static Instrument InstrumentOf(string learner) =>
        (Instrument)StoredSettings.GetInt(InstrumentKey + learner, (int)CurrentInstrument);

    static bool IsOffered(Instrument instrument) =>
        AppConst.IsRegion_CN || instrument is Instrument.Guitar or Instrument.Ukulele;

    static T Get<T>(T initial, [CallerMemberName] string name = "") =>
        Run.Flags.TryGetValue(name, out var value) ? (T)value! : initial;

    static void Set<T>(T value, [CallerMemberName] string name = "") => Run.Flags[name] = value;

    sealed class State
    {
        public readonly List<string> Modules = [];
        public readonly Dictionary<string, object?> Flags = [];
        public Instrument Instrument;
        public CourseGrade Grade;
        public JsonTree Experiment = new();

        public State() => MessageManager.RegisterMessage(typeof(SessionEndedMessage), _ => ForgetLearner());

        void ForgetLearner()
        {
            Experiment = new();
            foreach (var name in Flags.Keys.Except([nameof(deviceDelays), nameof(CanGetIDFA)]))
                Flags.Remove(name);
        }
    }
}
