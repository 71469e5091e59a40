using System.Text.Json.Serialization;

namespace Vesk.Protocol;

/// <summary>What every JSON reply is wrapped in. A failure also has a status outside 2xx.</summary>
public sealed record Envelope<T>(
    [property: JsonPropertyName("error")] bool Error,
    [property: JsonPropertyName("payload"), JsonIgnore(Condition = JsonIgnoreCondition.Never)] T? Payload,
    [property: JsonPropertyName("errorPayload"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    EnvelopeError? ErrorPayload = null)
{
    /// <summary>Only the reply about a shared recording has it.</summary>
    [JsonPropertyName("errorFlag"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public bool? ErrorFlag { get; init; }
}

/// <summary>Why a request failed: one of <see cref="ErrorCodes"/>, and a remark for developers.</summary>
public sealed record EnvelopeError(
    [property: JsonPropertyName("code")] string Code,
    [property: JsonPropertyName("message")] string Message);
