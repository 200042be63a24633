/*
 * Narrows the request by a count and a time.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks whom this player has invited.</summary>
[MessagePackObject]
public sealed class GetRefereeAttributionsDto
{
    [SerializationConstructor]
    public GetRefereeAttributionsDto() { }

    /// <summary>
    /// Takes both values from the caller, so the limit of 1000 holds only after the empty
    /// constructor.
    /// </summary>
    public GetRefereeAttributionsDto(int limit, DateTime updatedAfter) => (Limit, UpdatedAfter) = (limit, updatedAfter);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public int Limit { get; set; } = 1000;

    /// <summary>
    /// Unset, it is DateTime.MinValue.
    /// </summary>
    [Key(2)] public DateTime UpdatedAfter { get; set; }
}
