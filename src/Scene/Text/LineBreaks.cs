namespace Vesk.Scene;

/// <summary>Says between which letters a line may end: after blanks and hyphens, and around Chinese characters.</summary>
static class LineBreaks
{
    const string NeverFirst = "，。、；：？！）》」』】〉”’…—～％·,.;:?!)]}%";
    const string NeverLast = "（《「『【〈“‘￥([{¥$";
    const string Particles = "了吗嗎吧呢啊呀哦啦的";
    const int NoBreakSpace = 0xA0;

    public static bool Allowed(in Letter before, in Letter after)
    {
        if (after.IsBlank || before.CodePoint == NoBreakSpace || after.CodePoint == NoBreakSpace)
            return false;
        if (before.IsBlank)
            return true;
        if (IsIn(NeverFirst, after.CodePoint) || IsIn(NeverLast, before.CodePoint))
            return false;
        return IsWide(before.CodePoint) || IsWide(after.CodePoint) || (before.CodePoint == '-' && !IsDigit(after.CodePoint));
    }

    /// <summary>Whether this end of a sentence holds a whole word: most have two characters, not counting what clings to them.</summary>
    public static bool HoldsWord(ReadOnlySpan<Letter> letters)
    {
        var count = 0;
        foreach (ref readonly var letter in letters)
        {
            if (!letter.IsBlank && !IsIn(NeverFirst, letter.CodePoint) && !IsIn(Particles, letter.CodePoint))
                count++;
        }
        return count > 1;
    }

    static bool IsIn(string set, int codePoint) => codePoint <= char.MaxValue && set.Contains((char)codePoint);

    static bool IsDigit(int codePoint) => codePoint is >= '0' and <= '9';

    static bool IsWide(int codePoint) =>
        codePoint is (>= 0x2E80 and <= 0xD7AF) or (>= 0xF900 and <= 0xFAFF) or (>= 0xFF00 and <= 0xFFEF) or >= 0x1F000;
}
