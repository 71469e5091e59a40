using System.Globalization;

namespace Vesk.Server;

/// <summary>What a client sent, decrypted. An empty field, the null text and a missing field all have no value.</summary>
sealed record Request(IReadOnlyDictionary<string, string> Common)
{
    public IReadOnlyDictionary<string, string> Values { get; init; } = new Dictionary<string, string>();

    public string? BearerToken { get; init; }

    public string? Id { get; init; }

    /// <summary>When the learner did what the request reports, if it says so.</summary>
    public DateTimeOffset? Time { get; init; }

    /// <summary>Where the request's file part lies until an operation takes it over.</summary>
    public string? FilePath { get; init; }

    public string Installation => Common.GetValueOrDefault("installSerial", "");

    public string Device => Common.GetValueOrDefault("deviceId", "");

    public string Region => Common.GetValueOrDefault("region", "CN").ToUpperInvariant();

    public string? this[string field] => Values.TryGetValue(field, out var value) && Fields.HasValue(value) ? value : null;

    public string Required(string field) => this[field] ?? throw Refusal.BadRequest($"'{field}' is missing.");

    public string OneOf(string field, params string[] choices) => this[field] is { } value && choices.Contains(value)
        ? value
        : throw Refusal.BadRequest($"'{field}' is one of {string.Join(", ", choices)}.");

    public bool Flag(string field) => string.Equals(this[field], "true", StringComparison.OrdinalIgnoreCase);

    /// <summary>A finite number; without a fallback the field is required.</summary>
    public float Number(string field, float? fallback = null) =>
        this[field] is null && fallback is { } value ? value
        : float.TryParse(Required(field), NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            && float.IsFinite(number)
            ? number
            : throw Refusal.BadRequest($"'{field}' is not a number.");

    public int Integer(string field, int min, int max, int? fallback = null) =>
        this[field] is null && fallback is { } value ? value
        : int.TryParse(Required(field), CultureInfo.InvariantCulture, out var number) && number >= min && number <= max
            ? number
            : throw Refusal.BadRequest($"'{field}' must be a whole number from {min} to {max}.");
}
