namespace Vesk.Scene;

/// <summary>Says between which letters a line may end: after blanks and hyphens, and around Chinese characters.</summary>
static class LineBreaks
{
    const string NeverFirst = "，。、；：？！）》」』】〉”’…—～％·,.;:?!)]}%";
    const string NeverLast = "（《「『【〈“‘￥([{¥$";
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

    static bool IsIn(string set, int codePoint) => codePoint <= char.MaxValue && set.Contains((char)codePoint);

    static bool IsDigit(int codePoint) => codePoint is >= '0' and <= '9';

    static bool IsWide(int codePoint) =>
        codePoint is (>= 0x2E80 and <= 0xD7AF) or (>= 0xF900 and <= 0xFAFF) or (>= 0xFF00 and <= 0xFFEF) or >= 0x1F000;
}
