using System.Globalization;
using ZarederIdeve.Contracts.Entities.Leaderboards;
using static Core.UI.LeaderboardUserEntry;

namespace Core.UI;

/// <summary>Turns a board of the server into rows. The player's own row comes from this machine, whose data is newer.</summary>
public static class LeaderboardEntries
{
    public const int MaxBoardSize = 1000;

    /// <summary>Ranks are positions in the list; the player stands after all others of the same level.</summary>
    /// <param name="self">Null for a player whom the server doesn't know yet.</param>
    public static List<Entry> Build(LeaderboardPlayer? board, Entry? self)
    {
        if (board?.Entries == null) return [];
        var rows = board.Entries
            .Where(row => row != null && (self == null || row.PlayerId != self.Value.Id)).Select(ToEntry).ToList();
        if (self is { } own)
        {
            int place = rows.FindIndex(row => row.Level < own.Level);
            rows.Insert(place < 0 ? rows.Count : place, own);
        }

        return [.. rows.Take(MaxBoardSize).Select(static (row, index) => row with { Rank = index + 1 })];
    }

    static Entry ToEntry(LeaderboardEntryPlayer row) => new(
        IsSelf: false, row.PlayerId, row.Name, row.TeamName, Level: (int)row.Score,
        IconIndex: int.TryParse(row.ProfilePicture?.Value, CultureInfo.InvariantCulture, out int icon) ? icon : 0,
        FrameIndex: row.ProfilePicture?.FrameId ?? 0, League: row.Progression1);
}
