namespace Vesk.App.Tuner;

/// <summary>The peg of one string: it counts the readings that are in tune and shows how far the string has come.</summary>
public sealed class Note : Component
{
    const int originFontSize = 72;
    const int LitFontSize = originFontSize + 20;
    const float LitScale = 1.2f;
    const float DimAlpha = 0.5f;

    static readonly Color Yellow = Color.Rgb(0xF3CB41);

    public int _string_Num;

    /// <summary>The string's target.</summary>
    public float midiPitch;

    /// <summary>The peg's picture while the string is lit.</summary>
    public Sprite? matchSprite;

    /// <summary>Draws the tuned colours always.</summary>
    public bool pitchOn;

    TunerManager? tunerM;
    Node _stringGo = null!;
    Node scaleT = null!;
    Text noteNameText = null!;
    Image knobImage = null!;
    Sprite? originSprite;
    bool isFirstPlaying = true;
    int matchedNum;

    /// <summary>The pitch that is shown for this string.</summary>
    public float getPitch { get; set; }

    /// <summary>The string has been tuned; that stays for as long as the page.</summary>
    public bool isMatched { get; private set; }

    public bool IsLit => _stringGo.Active;

    static int ReadingsNeeded => GlobalData.IsGuitar ? 26 : 16;

    /// <summary>No other string is meant to sound like this one now does.</summary>
    public bool IsNearlyTuned => Math.Abs(getPitch - midiPitch) < 1;

    public string Letter => noteNameText.Value;

    public bool GetIsMatched() => isMatched;

    public float GetProgress() => isFirstPlaying ? (float)matchedNum / ReadingsNeeded : 1;

    /// <summary>Counts one reading and lights the string; a <paramref name="loopNum"/> of 0 begins the count anew.</summary>
    public void EvalMatch(float pitch, float accuracy, int loopNum)
    {
        if (loopNum == 0)
            matchedNum = 0;
        if (Math.Abs(midiPitch - pitch) < accuracy)
            matchedNum++;
        if (isFirstPlaying && matchedNum >= ReadingsNeeded)
            BecomeTuned();
        RenderNote(lit: true);
    }

    /// <summary>Lights the string with nothing counted.</summary>
    public void Select()
    {
        ResetNote();
        RenderNote(lit: true);
    }

    public void ResetNote()
    {
        isFirstPlaying = true;
        matchedNum = 0;
        RenderNote(lit: false);
    }

    public void OnClick() => tunerM?.OnClickNote(this);

    protected override void OnCreate()
    {
        tunerM = Node.GetAbove<TunerManager>();
        _stringGo = Node.Parent!.Parent![$"string{_string_Num}"];
        scaleT = Node["0"];
        noteNameText = scaleT.Require<Text>("NameText");
        knobImage = Node.Require<Image>("Knob");
        originSprite = knobImage.Sprite;
        Node.Require<Button>().OnClick.Add(OnClick);
        DisplayMatchState(false);
        ResetNote();
    }

    void BecomeTuned()
    {
        isMatched = true;
        isFirstPlaying = false;
        matchedNum = 0;
        DisplayMatchState(true);
        Node.Require<AudioSource>().Play();
        tunerM?.logEmitor(this, true);
    }

    void RenderNote(bool lit)
    {
        scaleT.SetScale(lit ? LitScale : 1);
        noteNameText.FontSize = lit ? LitFontSize : originFontSize;
        _stringGo.Active = lit;
        knobImage.Sprite = lit ? matchSprite : originSprite;
        var mask = Node.Require<Image>("mask");
        mask.Color = mask.Color.WithAlpha(lit ? 0 : DimAlpha);
    }

    void DisplayMatchState(bool match)
    {
        var (inner, outer) = match || pitchOn ? (Color.White, Yellow) : (Yellow, Color.White);
        Node["icon"].Active = match;
        noteNameText.Color = scaleT.Require<Image>("ring").Color = inner;
        scaleT.Require<Image>("circle").Color = outer;
    }
}
