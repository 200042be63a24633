using System.Text.Json.Nodes;
using ZarederIdeve.Contracts.Entities.Leaderboards;
using ZarederIdeve.Contracts.Enums;

namespace Server;

/// <summary>The boards of the made-up rivals and the real accounts. They are refreshed every half hour.</summary>
sealed partial class GameHub
{
    const int BoardLength = 1000;
    const long SnapshotTicks = 30 * TimeSpan.TicksPerMinute;

    DateTime SnapshotTime => new(server.Now.Ticks / SnapshotTicks * SnapshotTicks, DateTimeKind.Utc);

    public Task<CallResult<GetLeaderboardsResponseDto>> GetLeaderboards(GetLeaderboardsDto dto) => Answer(() =>
        new GetLeaderboardsResponseDto(dto.LastSyncTime >= SnapshotTime
            ? new LeaderboardCollection()
            : new LeaderboardCollection(Board(null), Board(Account.Player.CountryCode), null, null)));

    static (string Country, LeaderboardEntryPlayer Entry) RowOf(Account account)
    {
        var progress = JsonNode.Parse(account.Progress ?? "{}")!;
        return (account.Player.CountryCode ?? "", new LeaderboardEntryPlayer
        {
            PlayerId = account.Player.Id,
            Name = account.Player.Username,
            ProfilePicture = account.Player.ProfilePicture,
            Score = (int?)progress["level"] ?? 1,
            Progression1 = (int?)progress["progression1"] ?? 0,
        });
    }

    /// <param name="country">Null for the whole world.</param>
    LeaderboardPlayer Board(string? country)
    {
        var entries = State.Accounts.Values.Select(RowOf).Concat(Rivals.All)
            .Where(row => country == null || row.Country == country)
            .Select(row => row.Entry)
            .OrderByDescending(entry => entry.Score)
            .Take(BoardLength);
        var type = country == null ? LeaderboardType.GlobalPlayer : LeaderboardType.CountryPlayer;
        return new LeaderboardPlayer($"{SnapshotTime:s}", SnapshotTime, type, country, [.. entries]);
    }
}
