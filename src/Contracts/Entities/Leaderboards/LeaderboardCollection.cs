/*
 * Bundles the global and country boards for players and for teams into one object. MessagePack
 * builds it through the constructor with four parameters, and JSON through the empty one and the
 * setters.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Leaderboards;

/// <summary>The four boards; any of them may be missing.</summary>
[MessagePackObject]
public sealed class LeaderboardCollection
{
    public LeaderboardCollection() { }

    /// <summary>
    /// Parameters are matched to keys 0 to 3 by position. As both player boards share a type, and
    /// both team boards too, a swapped pair would compile and silently exchange the boards.
    /// </summary>
    [SerializationConstructor]
    public LeaderboardCollection(LeaderboardPlayer? globalPlayer, LeaderboardPlayer? countryPlayer, LeaderboardTeam? globalTeam,
        LeaderboardTeam? countryTeam)
    {
        GlobalPlayer = globalPlayer;
        CountryPlayer = countryPlayer;
        GlobalTeam = globalTeam;
        CountryTeam = countryTeam;
    }

    [Key(0), JsonPropertyName("global_player")] public LeaderboardPlayer? GlobalPlayer { get; set; }

    [Key(1), JsonPropertyName("country_player")] public LeaderboardPlayer? CountryPlayer { get; set; }

    [Key(2), JsonPropertyName("global_team")] public LeaderboardTeam? GlobalTeam { get; set; }

    [Key(3), JsonPropertyName("country_team")] public LeaderboardTeam? CountryTeam { get; set; }
}
