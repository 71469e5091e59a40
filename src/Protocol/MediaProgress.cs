using System.Text.Json.Serialization;

namespace Vesk.Protocol;

/// <summary>How far the media build is with what a request needs, from 0 to 1, and whether it waits for room on the disk.</summary>
public sealed record MediaProgress(
    [property: JsonPropertyName("progress")] double Progress, [property: JsonPropertyName("lacksRoom")] bool LacksRoom);
