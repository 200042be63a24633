namespace Core.LiveOps.BrumoLeague;

/// <summary>Fills a week with bots and ranks the player among them. It reads no clock and saves nothing.</summary>
public static partial class BrumoLeagueLobby
{
    const string PlayerId = "player";

    /// <param name="seedSource">The same text and settings give the same lobby.</param>
    /// <param name="playerName">No bot gets this name, unless there is no other name.</param>
    public static void GenerateBots(BrumoLeagueState state, BrumoLeagueTier tier, string seedSource, string? playerName = null)
    {
        state.Bots.Clear();
        (state.PlayerLastProgressMs, state.PlayerTieBreak, state.LastSimTick) = (0, 0, 0);
        var league = state.League ?? BrumoLeagueConfig.CaptureLeagueSnapshot(tier);
        int count = Math.Max(0, league.LobbySize - 1);
        int promote = Math.Clamp(league.PromoteCount, 0, count), demote = Math.Clamp(league.DemoteCount, 0, count - promote);

        var random = new Random((int)BotRoll.StableHash(seedSource));
        string[] names = BotRoll.Shuffled(BrumoLeagueConfig.BotNames, random);
        if (names.Any(name => name != playerName)) names = [.. names.Where(name => name != playerName)];

        AddBand(BrumoLeagueBotBand.Promote, promote);
        AddBand(BrumoLeagueBotBand.Mid, count - promote - demote);
        AddBand(BrumoLeagueBotBand.Demote, demote);

        // One place of the demotion zone is left for a player who stays below the line.
        int required = league.DemotionThreshold >= 1 ? count - Math.Max(0, demote - 1) : 0;
        int[] order = BotRoll.Shuffled(Enumerable.Range(0, count + 1), random);
        state.PlayerTieBreak = order[0];
        foreach (var (slot, bot) in state.Bots.Index()) (bot.Required, bot.TieBreak) = (slot < required, order[slot + 1]);

        void AddBand(BrumoLeagueBotBand band, int size)
        {
            int[]? sample = SamplePool(tier, band, size, random);
            for (int i = 0; i < size; i++)
            {
                int slot = state.Bots.Count, poolIndex = sample?[i] ?? BrumoLeagueConfig.GetBotPoolIndexForSlot(tier, slot);
                state.Bots.Add(new BrumoLeagueBotState
                {
                    Id = $"bot_{slot}",
                    Name = names[slot % names.Length],
                    Band = band,
                    ConfigIndex = poolIndex,
                    Cfg = BrumoLeagueBotConfigSnapshot.Of(BrumoLeagueConfig.GetBotConfig(tier, band, poolIndex)),
                    IconIndex = random.Next(),
                    FrameIndex = random.Next(),
                });
            }
        }
    }

    /// <summary>Sorted by points; ties go to whoever got there first, then to the week's starting order.</summary>
    public static List<Entry> BuildRanking(BrumoLeagueState state, string playerName, int playerIconIndex, int playerFrameIndex)
    {
        var player = new Entry(IsPlayer: true, PlayerId, playerName, state.Points, 0, playerIconIndex, playerFrameIndex,
            false, false, state.PlayerLastProgressMs, state.PlayerTieBreak);
        var bots = state.Bots.Select(static bot => new Entry(IsPlayer: false, bot.Id, bot.Name, bot.Points, 0, bot.IconIndex,
            bot.FrameIndex, false, false, bot.LastProgressMs, bot.TieBreak));
        return
        [
            .. bots.Prepend(player).OrderBy(static entry => Standing(entry.Points, entry.LastProgressMs, entry.TieBreak))
                .ThenBy(static entry => entry.Id, StringComparer.Ordinal)
                .Select((entry, index) => entry with
                {
                    Rank = index + 1,
                    InPromotionZone = ResolveZone(state, index + 1) == BrumoLeagueOutcome.RankUp,
                    InDemotionZone = ResolveZone(state, index + 1) == BrumoLeagueOutcome.RankDown,
                }),
        ];
    }

    /// <summary>The player's rank in that ranking, without allocating.</summary>
    public static int GetPlayerRank(BrumoLeagueState state)
    {
        var player = Standing(state.Points, state.PlayerLastProgressMs, state.PlayerTieBreak);
        int rank = 1;
        foreach (var bot in state.Bots)
        {
            if (Standing(bot.Points, bot.LastProgressMs, bot.TieBreak).CompareTo(player) < 0) rank++;
        }

        return rank;
    }

    public static int GetLobbySize(BrumoLeagueState state) => state.Bots.Count + 1;

    /// <summary>Where the two zones would overlap, promotion wins.</summary>
    public static BrumoLeagueOutcome ResolveZone(BrumoLeagueState state, int rank) =>
        rank <= (state.League?.PromoteCount ?? 0) ? BrumoLeagueOutcome.RankUp
        : rank > (long)GetLobbySize(state) - (state.League?.DemoteCount ?? 0) ? BrumoLeagueOutcome.RankDown
        : BrumoLeagueOutcome.Stayed;

    /// <summary>The sort key of a row; smaller ranks higher.</summary>
    static (long, long, int) Standing(int points, long lastProgressMs, int tieBreak) => (-(long)points, lastProgressMs, tieBreak);

    /// <summary>Pool indices whose first entries are drawn without repeats; null unless an authored pool is large enough.</summary>
    static int[]? SamplePool(BrumoLeagueTier tier, BrumoLeagueBotBand band, int count, Random random)
    {
        int length = BrumoLeagueConfig.GetBotPool(tier, band).Length;
        if (!BrumoLeagueConfig.HasLeagueBotPool(tier) || length < count) return null;

        int[] indices = [.. Enumerable.Range(0, length)];
        for (int i = 0; i < count; i++)
        {
            int other = random.Next(i, length);
            (indices[i], indices[other]) = (indices[other], indices[i]);
        }

        return indices;
    }

    /// <summary>One row of the table.</summary>
    public readonly record struct Entry(bool IsPlayer, string Id, string Name, int Points, int Rank, int IconIndex, int FrameIndex,
        bool InPromotionZone, bool InDemotionZone, long LastProgressMs, int TieBreak);
}
