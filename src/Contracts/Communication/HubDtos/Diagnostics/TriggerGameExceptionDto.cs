/*
 * Tells the server which error to raise, by a numeric code and an optional text.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks the server to fail with one of the <c>GameExceptions</c>.</summary>
[MessagePackObject]
public sealed class TriggerGameExceptionDto
{
    public TriggerGameExceptionDto() { }

    /// <summary>
    /// Leaves Version at 1; the constructor below takes it first because it has Key(0).
    /// </summary>
    public TriggerGameExceptionDto(int code, string? str) => (Code, Str) = (code, str);

    [SerializationConstructor]
    public TriggerGameExceptionDto(int version, int code, string? str) => (Version, Code, Str) = (version, code, str);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public int Code { get; set; }

    [Key(2)] public string? Str { get; set; }
}
