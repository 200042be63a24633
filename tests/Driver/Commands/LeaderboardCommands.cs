using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.Leaderboards;
using ZarederIdeve.Contracts.Entities.Players;

namespace Driver;

/// <summary>Leaderboards for scripts without a server.</summary>
static class LeaderboardCommands
{
    static readonly string?[] s_teams = ["Sand Sharks", null, "Tide Riders", "The Coconuts", null];

    static readonly string[] s_names =
        ["Marina", "Captain Topple", "Deniz", "WWWWWWWWWWWWWWWW", "<b>Bold</b>", "Sunny 99", "Shelly", "Kai", "Pip"];

    [Command("leaderboard COUNT COUNTRY", "caches boards of so many players, from level COUNT down, for the next start")]
    static void Cache(Session session, int count, string country)
    {
        var boards = new LeaderboardCollection(Board(count, null), Board(count / 10, country), null, null);
        var cache = new LeaderboardCache(warning => throw session.Failure(warning));
        var stored = cache.TakeAsync(boards, LeaderboardCache.EstimatedServerUtcNow);
        session.RunUntil(() => stored.IsCompleted, 60);
    }

    static LeaderboardPlayer Board(int count, string? country) => new()
    {
        CountryCode = country,
        Entries = [.. Enumerable.Range(0, count).Select(i => new LeaderboardEntryPlayer
        {
            PlayerId = $"rival-{i}",
            Name = s_names[i % s_names.Length],
            TeamName = s_teams[i % s_teams.Length],
            ProfilePicture = new ProfilePictureInfo($"{i * 3 + 1}", i),
            Score = count - i,
            Progression1 = 8 - i % 9,
        })],
    };
}
