/*
 * Fits the field's text into its label so that the caret stays in view. ShowText joins the typed
 * text with the composition, has KeepCaretInView choose where the label's text begins, and only
 * then places the marks, which are measured on the label's final text. A change of text, caret or
 * composition shows only once ShowText has run again. LateUpdate blinks the caret and tells the
 * input where it is.
 */
namespace Vesk.Scene;

public partial class InputField
{
    const double BlinkSeconds = 1.06;

    // The label shows the text from here on, so that the caret is always in view.
    int first;
    double shownAt;
    /// <summary>
    /// Null while unfocused; in a focused field it tells LateUpdate that the text has yet to be
    /// shown.
    /// </summary>
    TextMarks? marks;

    /// <summary>
    /// An index into the label's text: with the caret at 12, a composition of 2 and first at 5, it
    /// is 9.
    /// </summary>
    int ShownCaret => editor.Caret + composition.Length - first;

    protected override void OnEnable() => ShowText();

    protected internal override void LateUpdate()
    {
        base.LateUpdate();
        if (IsFocused && !IsInteractable)
            Unfocus();

        // The text moves only now, so that the press which gives it the focus meets it where it was.
        if (IsFocused && marks is null)
            ShowText();
        if (!IsFocused || Label is null || marks is null)
            return;
        // Lit for the first 0.53 seconds of each period; ShowText restarts the period, so the
        // caret stays lit during typing.
        marks.ShowsCaret = !ReadOnly && (Clock.Time - shownAt) % BlinkSeconds < BlinkSeconds / 2;
        Stage.Shared<Input>().TextArea = ReadOnly ? null : Stage.Screen.ToPixels(marks.Caret.Transform(Label.Node.LocalToWorld));
    }

    void MoveCaret(PointerEvent e, bool extend)
    {
        // During a composition the label's indices count its letters too and would not fit the
        // editor's text.
        if (!IsFocused || Label is null || composition.Length > 0)
            return;
        var point = e.PositionIn(Label.Node);
        // Dragging past the side of a single line goes one index beyond the hit, so that the next
        // ShowText scrolls.
        var beyond = !extend || MultiLine ? 0 : point.X < Label.Node.Rect.Left ? -1 : point.X > Label.Node.Rect.Right ? 1 : 0;
        editor.MoveTo(first + Label.IndexAt(point) + beyond, extend);
    }

    void ShowText()
    {
        if (!IsInScene || IsDestroyed)
            return;
        var shown = Text.Insert(editor.Caret, composition);
        Placeholder?.Enabled = shown.Length == 0;
        Label ??= Node.GetAllBelow<Text>().Find(text => text != Placeholder);
        if (Label is null)
            return;
        Label.RichText = false;
        Label.Wrap = MultiLine;
        Label.BreaksWhereFull = true;
        Label.Overflow = TextOverflow.Truncate;
        KeepCaretInView(Label, shown, IsFocused ? editor.Caret + composition.Length : 0);
        shownAt = Clock.Time;
        ShowMarks(Label);
    }

    void KeepCaretInView(Text label, string shown, int caret)
    {
        if (MultiLine)
        {
            KeepLineInView(label, shown, caret);
            return;
        }
        // A caret before the view pulls the start back to itself. The + 1 lets Before return a
        // character that begins exactly there.
        first = TextEditor.Before(shown, Math.Min(first, caret) + 1);
        for (label.Value = shown[first..]; caret - first > label.VisibleCharacters; label.Value = shown[first..])
        {
            // With first at 0, the caret at 12 and 10 characters visible, 2 are hidden and first
            // becomes 2. The loop then measures again, since widths differ.
            var hidden = caret - first - label.VisibleCharacters;
            first = TextEditor.After(shown, TextEditor.Before(shown, first + hidden));
        }
        // Takes characters back in on the left while the whole rest fits, so that a deletion
        // leaves no needless gap.
        while (first > 0 && label.Measure(shown[TextEditor.Before(shown, first)..]) <= label.Node.Width)
            label.Value = shown[(first = TextEditor.Before(shown, first))..];
    }

    /// <summary>The top line stays where it is, unless the caret has left the view or the text has become shorter.</summary>
    void KeepLineInView(Text label, string shown, int caret)
    {
        var furthest = Math.Min(first, caret);
        first = 0;
        label.Value = shown;
        while (first + label.VisibleCharacters < shown.Length)
        {
            // At least one character further, or the loop would stand still when nothing is
            // visible and SecondLineOf gives 0.
            var next = Math.Max(TextEditor.After(shown, first), first + SecondLineOf(label));
            // If lines begin at 0, 10, 20 and 30, two fit and first was 10, a caret at 25 keeps
            // 10, while one at 35 moves it to 20.
            if (next > furthest && caret <= first + label.VisibleCharacters)
                break;
            first = next;
            label.Value = shown[first..];
        }
    }

    static int SecondLineOf(Text label)
    {
        var index = 0;
        var end = label.VisibleCharacters;
        var top = label.CaretAt(0).Top;
        while (index < end && label.CaretAt(index).Top == top)
            index++;
        return index;
    }

    void ShowMarks(Text label)
    {
        if (!IsFocused)
        {
            marks?.Remove();
            marks = null;
            return;
        }
        marks ??= label.Node.GetOrAdd<TextMarks>();
        marks.Color = CaretColor;
        marks.Show(label, ShownCaret, (composition.Length > 0 ? editor.Caret : editor.Anchor) - first, composition.Length > 0);
    }
}
