using System.Text.RegularExpressions;

namespace Vesk.App.Api;

/// <summary>Takes tokens, keys, codes and all queries out of a text that is about to be logged or reported.</summary>
public static partial class Redaction
{
    public static string Apply(string text) => Query().Replace(SecretMember().Replace(text, "$1\"…\""), "");

    [GeneratedRegex("""("(?:\w*token|lodId|smsCode|platformId|wechatUnionId)"\s*:\s*)"[^"]*"?""", RegexOptions.IgnoreCase)]
    private static partial Regex SecretMember();

    [GeneratedRegex("""\?\w+=[^"\s;]*""")]
    private static partial Regex Query();
}
