using Core.UI;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace Game.Tests.UI;

public sealed class LeaderboardTests
{
    [Theory]
    [InlineData(0, 5, 1, 1)]
    [InlineData(10, 1995, 7, 11)]          // after the other player of that level
    [InlineData(1000, 1001, 0, 1000)]      // no better than the last of a full board
    [InlineData(1000, 1002, 1000, 1000)]
    [InlineData(1200, 3000, 1, 1000)]
    public void The_player_stands_by_their_level_if_that_is_within_the_first_thousand(int others, int level, int rank, int rows)
    {
        var entries = LeaderboardEntries.Build(Board(others), Self("me", level));
        Assert.Equal((rank, rows), (entries.Find(entry => entry.IsSelf).Rank, entries.Count));
    }

    [Fact]
    public void The_own_row_of_the_server_gives_way_to_the_local_one()
    {
        var own = Assert.Single(LeaderboardEntries.Build(Board(1000), Self("p3", 1)), entry => entry.Id == "p3");
        Assert.Equal((true, 1000), (own.IsSelf, own.Rank));
    }

    [Fact]
    public void Without_a_list_there_are_no_rows_not_even_the_own() =>
        Assert.Empty(LeaderboardEntries.Build(new LeaderboardPlayer(), Self("me", 5)));

    static LeaderboardUserEntry.Entry Self(string id, int level) => new(IsSelf: true, id, "Me", null, level, 0, 0, 0);

    static LeaderboardPlayer Board(int count) => new()
    {
        Entries = [.. Enumerable.Range(0, count).Select(i => new LeaderboardEntryPlayer { PlayerId = $"p{i}", Score = 2000 - i })],
    };
}
