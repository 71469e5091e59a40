using System.Globalization;

namespace Vesk.Scene;

/// <summary>A text with a caret and a selection, neither of which ever stands inside a character.</summary>
sealed class TextEditor
{
    string? earlier;

    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    /// <summary>The end of the selection that stays where it is; without a selection the same as the caret.</summary>
    public int Anchor { get; private set; }

    public int Start => Math.Min(Caret, Anchor);

    public int End => Math.Max(Caret, Anchor);

    public string Selection => Text[Start..End];

    /// <summary>Replaces the whole text. The caret keeps its distance from the end.</summary>
    public void Reset(string text)
    {
        var fromEnd = Text.Length - Caret;
        Text = text;
        earlier = null;
        MoveTo(text.Length - fromEnd, extend: false);
    }

    public void MoveTo(int index, bool extend)
    {
        Caret = index >= Text.Length ? Text.Length : Before(Text, Math.Max(0, index) + 1);
        if (!extend)
            Anchor = Caret;
    }

    public void Step(bool forward, bool byWord, bool extend)
    {
        if (Start < End && !extend)
            MoveTo(forward ? End : Start, extend);
        else
            MoveTo(byWord ? WordEdge(Caret, forward) : forward ? After(Text, Caret) : Before(Text, Caret), extend);
    }

    public void SelectAll()
    {
        Anchor = 0;
        Caret = Text.Length;
    }

    public void SelectWord()
    {
        MoveTo(WordEdge(After(Text, Caret), forward: false), extend: false);
        MoveTo(WordEdge(Caret, forward: true), extend: true);
    }

    /// <summary>Puts as much of a text in place of the selection as the limit on characters allows; 0 is no limit.</summary>
    public void Insert(string text, int limit)
    {
        if (Start < End)
            earlier = Text;
        var head = Text[..Start];
        var tail = Text[End..];
        if (limit > 0)
            text = Take(text, limit - new StringInfo(head + tail).LengthInTextElements);
        Text = head + text + tail;
        MoveTo(head.Length + text.Length, extend: false);
    }

    public void Erase(bool forward, bool byWord)
    {
        var hadSelection = Start < End;
        var before = earlier;
        if (!hadSelection)
            Step(forward, byWord, extend: true);
        Insert("", 0);
        if (!hadSelection)
            earlier = before;
    }

    /// <summary>Brings back the text from before a selection was last replaced or deleted. Called again, it takes it away.</summary>
    public void Undo()
    {
        if (earlier is null)
            return;
        (Text, earlier) = (earlier, Text);
        MoveTo(Text.Length, extend: false);
    }

    /// <summary>The first so many characters of a text.</summary>
    public static string Take(string text, int count)
    {
        var end = 0;
        for (; count > 0 && end < text.Length; count--)
            end = After(text, end);
        return text[..end];
    }

    /// <summary>Where the character that begins at the index ends.</summary>
    public static int After(string text, int index) => index + StringInfo.GetNextTextElementLength(text.AsSpan(index));

    /// <summary>Where the last character begins that begins before the index.</summary>
    public static int Before(string text, int index)
    {
        var start = 0;
        while (start < text.Length)
        {
            var next = After(text, start);
            if (next >= index)
                break;
            start = next;
        }
        return start;
    }

    int WordEdge(int index, bool forward)
    {
        var (step, look, end) = forward ? (1, 0, Text.Length) : (-1, -1, 0);
        while (index != end && IsGap(index + look))
            index += step;
        while (index != end && !IsGap(index + look))
            index += step;
        return index;
    }

    /// <summary>Chinese has no blanks between its words, so they end at its punctuation at least.</summary>
    bool IsGap(int index) => char.IsWhiteSpace(Text[index])
        || (!char.IsAscii(Text[index]) && Text[index] != '’' && char.IsPunctuation(Text[index])
            && Text.Any(letter => letter is >= '\u2E80' and < '\uD800'));
}
