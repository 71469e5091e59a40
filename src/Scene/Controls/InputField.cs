namespace Vesk.Scene;

/// <summary>
/// Which characters a field takes from a person. All but Any take those of full width, as Chinese keyboards write them, for
/// ordinary ones; Code takes whatever else there is too.
/// </summary>
public enum InputContent { Any, Digits, Decimal, Alphanumeric, Code }

/// <summary>A control for typing text, also through an input method.</summary>
public partial class InputField : Control, ISelectHandler, IDragHandler, ITextReceiver
{
    readonly TextEditor editor = new();
    string composition = "";

    // The input method may keep syllables that it shows no more.
    bool hasSyllables;

    // Whoever took the text has refused it.
    bool wantsMore;

    /// <summary>A real change is reported inside the call.</summary>
    [System.Diagnostics.CodeAnalysis.AllowNull]
    public string Text { get => editor.Text; set => Edit(() => Replace(value)); }

    /// <summary>Shows the text; without one, the first text below that is not the placeholder.</summary>
    public Text? Label { get; set; }

    /// <summary>Shown while the field is empty.</summary>
    public Graphic? Placeholder { get; set; }

    /// <summary>0 is no limit.</summary>
    public int CharacterLimit { get; set; }

    public InputContent Content { get; set; }

    /// <summary>What the screen shows before the field already, so that it is left out of a pasted text.</summary>
    public Func<string>? Prefix { get; set; }

    /// <summary>Whether the text wraps and Enter begins a new line.</summary>
    public bool MultiLine { get; set; }

    /// <summary>The text can then still be selected and copied.</summary>
    public bool ReadOnly { get; set; }

    public Sprite? FocusedSprite { get; set; }

    public Color CaretColor { get; set; } = Color.Rgb(0x0B63E5);

    public bool IsFocused { get; private set; }

    public Signal<string> OnValueChanged { get; } = new();

    public Signal OnSelected { get; } = new();

    /// <summary>Enter was pressed; the end of the edit follows, unless the listener gives the field the focus again.</summary>
    public Signal<string> OnSubmit { get; } = new();

    /// <summary>Escape was pressed; the end of the edit follows. What was typed stays unless the listener clears it.</summary>
    public Signal OnCancel { get; } = new();

    /// <summary>The field lost the focus, in whatever way.</summary>
    public Signal<string> OnEndEdit { get; } = new();

    public override CursorShape Cursor => IsInteractable ? CursorShape.Text : CursorShape.Arrow;

    protected override Sprite? StateSprite => IsFocused ? FocusedSprite : null;

    public void Focus()
    {
        wantsMore = true;
        Stage.Shared<PointerDispatcher>().Select(Node);
    }

    /// <summary>Gives it the focus with its text selected, so that typing replaces it.</summary>
    public void FocusAll()
    {
        Focus();
        editor.SelectAll();
        ShowText();
    }

    public void Unfocus()
    {
        var pointer = Stage.Shared<PointerDispatcher>();
        if (pointer.Selected == Node)
            pointer.Select(null);
    }

    public void OnSelect()
    {
        if (!IsInteractable || IsFocused)
            return;
        IsFocused = true;
        Stage.Shared<Input>().TextReceiver = this;
        editor.MoveTo(Text.Length, extend: false);
        OnSelected.Raise(this);
    }

    public void OnDeselect()
    {
        if (!IsFocused)
            return;
        var input = Stage.Shared<Input>();
        input.HasLeftComposition |= hasSyllables;
        IsFocused = false;
        hasSyllables = false;
        input.TextReceiver = null;
        input.TextArea = null;
        KeepComposition();
        ShowText();
        OnEndEdit.Raise(this, Text);
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);

        // The object may have been selected since before the field became interactable.
        OnSelect();
        MoveCaret(e, extend: false);
        if (e.ClickCount == 2)
            editor.SelectWord();
        else if (e.ClickCount > 2)
            editor.SelectAll();
        ShowText();
    }

    public bool WantsDrag(PointerEvent e) => IsFocused && e.Id == Input.Mouse;

    public void OnDrag(PointerEvent e)
    {
        MoveCaret(e, extend: true);
        ShowText();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Unfocus();
        OnDeselect();
    }

    void Replace(string? text)
    {
        text ??= "";
        editor.Reset(CharacterLimit > 0 ? TextEditor.Take(text, CharacterLimit) : text);
    }

    void Edit(Action change)
    {
        var before = Text;
        change();
        ShowText();
        if (Text != before && IsInScene)
            OnValueChanged.Raise(this, Text);
    }
}
