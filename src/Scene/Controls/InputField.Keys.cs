using System.Numerics;

namespace Vesk.Scene;

public partial class InputField
{
    public void KeepComposition()
    {
        if (composition.Length > 0)
            OnText(composition);
    }

    public void OnText(string text)
    {
        composition = "";
        hasSyllables = false;
        Edit(() => Insert(text));
    }

    void ITextReceiver.OnComposition(string text)
    {
        if (ReadOnly)
            return;
        composition = text;
        hasSyllables |= text.Length > 0;
        Edit(() =>
        {
            if (text.Length > 0)
                editor.Insert("", 0);
        });
    }

    void ITextReceiver.OnKey(Key key, KeyModifiers modifiers, bool isRepeat)
    {
        // While it gathers syllables, the keys belong to the input method.
        if (composition.Length > 0)
            return;
        var shift = modifiers.HasFlag(KeyModifiers.Shift);
        var control = modifiers.HasFlag(KeyModifiers.Control);
        var submits = key == Key.Enter && (!MultiLine || control);

        // Held for too long, it would also end the edit that its press has led to.
        if (isRepeat && (submits || key == Key.Escape))
            return;
        switch (key)
        {
            case Key.Enter when submits:
                wantsMore = false;
                OnSubmit.Raise(this, Text);
                Stage.Shared<PointerDispatcher>().NoteTouch();
                if (!wantsMore)
                    Unfocus();
                break;
            case Key.Escape:
                OnCancel.Raise(this);
                Unfocus();
                break;
            case Key.Tab:
                FocusNext(this, shift);
                break;
            default:
                Edit(() => EditByKey(key, shift, control));
                break;
        }
    }

    void EditByKey(Key key, bool shift, bool control)
    {
        switch (key)
        {
            case Key.Enter:
                Insert("\n");
                break;
            case Key.Backspace or Key.Delete when !ReadOnly:
                editor.Erase(forward: key == Key.Delete, byWord: control);
                break;
            case Key.Left or Key.Right:
                editor.Step(forward: key == Key.Right, byWord: control, shift);
                break;
            case Key.Up or Key.Down when MultiLine:
                editor.MoveTo(IndexInNextLine(upward: key == Key.Up), shift);
                break;
            case Key.Home or Key.End or Key.Up or Key.Down:
                editor.MoveTo(key is Key.Home or Key.Up ? 0 : Text.Length, shift);
                break;
            case Key.A when control:
                editor.SelectAll();
                break;
            case Key.C or Key.X when control && editor.Selection.Length > 0:
                IClipboard.Current.Text = editor.Selection;
                if (key == Key.X && !ReadOnly)
                    editor.Insert("", 0);
                break;
            case Key.V when control:
                Insert(IClipboard.Current.Text);
                break;
            case Key.Z when control && !ReadOnly:
                editor.Undo();
                break;
        }
    }

    void Insert(string typed)
    {
        if (Content != InputContent.Any)
            typed = string.Concat(typed.Select(InOrdinaryWidth));
        if (Prefix is not null)
            typed = typed.Split(Prefix())[^1];
        var hasPoint = Text.Remove(editor.Start, editor.End - editor.Start).Contains('.');
        var accepted = string.Concat(typed.Where(Accepts));
        if (!ReadOnly && accepted.Length > 0)
            editor.Insert(accepted, CharacterLimit);

        bool Accepts(char letter) => Content switch
        {
            InputContent.Decimal when letter == '.' && !hasPoint => hasPoint = true,
            InputContent.Digits or InputContent.Decimal => char.IsAsciiDigit(letter),
            InputContent.Alphanumeric => char.IsAsciiLetterOrDigit(letter),
            _ => !char.IsControl(letter) || (MultiLine && letter == '\n'),
        };
    }

    static char InOrdinaryWidth(char letter) => letter switch
    {
        >= '！' and <= '～' => (char)(letter - '！' + '!'),
        '\u3000' => ' ',
        _ => letter,
    };

    int IndexInNextLine(bool upward)
    {
        if (Label is null)
            return editor.Caret;
        var place = Label.CaretAt(editor.Caret - first).Center;
        var index = first + Label.IndexAt(place + new Vector2(0, Label.FontSize * Label.LineHeight * (upward ? 1 : -1)));
        if (index != editor.Caret)
            return index;

        // In the first or last line that shows, the next one has to come into view.
        var beyond = upward ? first - 1 : TextEditor.After(Text, first + Label.VisibleCharacters);
        if (beyond < 0 || beyond == Text.Length)
            return beyond;
        KeepCaretInView(Label, Text, beyond);
        return first + Label.IndexAt(place with { Y = Label.CaretAt(beyond - first).Center.Y });
    }

    /// <summary>
    /// Goes on to the field after that one, or before it; without one, into the form. Only fields that a person could also tap
    /// count, not those of a screen underneath.
    /// </summary>
    internal static void FocusNext(InputField? current, bool backwards)
    {
        var stage = Stage.Current;
        var pointer = stage.Shared<PointerDispatcher>();
        var fields = stage.Root.GetAllBelow<InputField>()
            .FindAll(field => field == current || (field.IsRunning && field.IsInteractable && pointer.Reaches(field.Node)));
        if (backwards)
            fields.Reverse();
        if (fields.Count > 0)
            fields[(fields.IndexOf(current!) + 1) % fields.Count].Focus();
    }
}
