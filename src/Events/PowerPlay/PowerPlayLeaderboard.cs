namespace Core.LiveOps.PowerPlay;

/// <summary>Makes the rivals and ranks the field. Nothing here reads the clock: one state and one time give one board.</summary>
public static class PowerPlayLeaderboard
{
    /// <summary>No session outlasts its day; this bounds the replay of a damaged state.</summary>
    const long LongestMinutes = 2 * TimeSpan.MinutesPerDay;

    public static void GenerateBots(PowerPlayState state, string seedSource, PowerPlaySettings settings, int playerLevel)
    {
        int tierIndex = PowerPlayBotTable.TierIndexForLevel(settings.BotTiers, playerLevel);
        var tier = PowerPlayBotTable.TierAt(settings.BotTiers, tierIndex);
        var random = LivelyBots.RandomOf(seedSource);
        var rivals = LivelyBots.Cast(settings.BotNames, random);
        state.SessionTierIndex = tierIndex;
        state.Bots.Clear();
        for (int i = 0; i < settings.BotCount; i++)
        {
            var config = PowerPlayBotTable.BotAt(tier, i);
            var (name, look) = rivals.Count > 0 ? rivals[i % rivals.Count] : ($"Rival {i + 1}", i);
            state.Bots.Add(new PowerPlayBotState
            {
                Id = LivelyBots.IdOf(i, name),
                Name = name,
                Progress = config.Progress,
                Probability = config.Probability,
                CooldownMinutes = config.CooldownMinutes,
                WarmupMinutes = config.WarmupMinutes,
                MaxScore = tier.MaxScore,
                TierIndex = tierIndex,
                RollSeed = random.Next(),
                IconIndex = look,
            });
        }
    }

    /// <summary>Replays the session minute by minute.</summary>
    public static int ScoreOf(PowerPlayBotState bot, long sessionStartMs, long boardNowMs, out int lastMoveMinute)
    {
        lastMoveMinute = 0;
        if (bot.Progress.Length == 0) return 0;
        long elapsed = Math.Min(LongestMinutes, (boardNowMs - sessionStartMs) / TimeSpan.MillisecondsPerMinute);
        int score = 0;
        for (int minute = Math.Max(1, bot.WarmupMinutes); minute <= elapsed && score < bot.MaxScore; minute++)
        {
            if (score > 0 && minute - lastMoveMinute < bot.CooldownMinutes) continue;
            int gain = BotRoll.WeightedRoll(bot.Progress, bot.Probability, BotRoll.Roll01(bot.RollSeed, minute));
            if (gain > 0) (score, lastMoveMinute) = ((int)Math.Min(bot.MaxScore, (long)score + gain), minute);
        }

        return score;
    }

    /// <summary>On equal scores the earlier one leads; if the times are equal too, a rival leads the player.</summary>
    public static List<PowerPlayBoardEntry> BuildRanking(
        PowerPlayState state, string playerName, int playerIconIndex, long boardNowMs)
    {
        var player = new PowerPlayBoardEntry(playerName, state.SessionScore, IsPlayer: true, 0, playerIconIndex);
        return
        [
            .. state.Bots.OrderBy(static bot => bot.Id, StringComparer.Ordinal).Select(Rival)
                .Append((player, PlayerScoredAt(state)))
                .OrderByDescending(static racer => racer.Item1.Score).ThenBy(static racer => racer.Item2)
                .Select(static (racer, index) => racer.Item1 with { Rank = index + 1 }),
        ];

        (PowerPlayBoardEntry, long) Rival(PowerPlayBotState bot)
        {
            var (score, scoredAt) = Standing(state, bot, boardNowMs);
            return (new PowerPlayBoardEntry(bot.Name, score, IsPlayer: false, 0, bot.IconIndex), scoredAt);
        }
    }

    /// <summary>The player's rank on that board, without allocating.</summary>
    public static int PlayerRank(PowerPlayState state, long boardNowMs)
    {
        int rank = 1;
        foreach (var bot in state.Bots)
        {
            var (score, scoredAt) = Standing(state, bot, boardNowMs);
            if (score > state.SessionScore || (score == state.SessionScore && scoredAt <= PlayerScoredAt(state))) rank++;
        }

        return rank;
    }

    static long PlayerScoredAt(PowerPlayState state) => state.SessionLastScoreMs > 0 ? state.SessionLastScoreMs : long.MaxValue;

    static (int Score, long ScoredAt) Standing(PowerPlayState state, PowerPlayBotState bot, long boardNowMs)
    {
        if (state.SessionStartMs < state.SessionEndMs) boardNowMs = Math.Min(boardNowMs, state.SessionEndMs);
        long startMs = state.SessionStartMs - LivelyBots.LeadMs(state.Bots.IndexOf(bot));
        int score = ScoreOf(bot, startMs, boardNowMs, out int minute);
        return (score, score > 0 ? startMs + minute * TimeSpan.MillisecondsPerMinute : long.MaxValue);
    }
}
