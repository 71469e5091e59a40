using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>How values are written as request fields.</summary>
public static class Http_Field
{
    /// <summary>Sent for a field that has no value.</summary>
    public const string nullStr = Fields.NullText;

    public static bool IsNullOrEmpty([NotNullWhen(false)] string? text) => !Fields.HasValue(text);

    internal static string TextOf(object? value) => value switch
    {
        null or JsonTree { Exists: false } => nullStr,
        JsonTree { IsText: true } tree => tree.Text,
        _ => Convert.ToString(value, CultureInfo.InvariantCulture) ?? nullStr,
    };
}
