using System.Runtime.InteropServices;

namespace Core.LiveOps.DartNight;

/// <summary>Makes the rivals of a night, lets them play minute by minute, and ranks the player among them.</summary>
public static class DartNightLeaderboard
{
    const long MinuteMs = TimeSpan.MillisecondsPerMinute;

    public static void GenerateBots(DartNightState state, int count)
    {
        var rivals = LivelyBots.Cast(BotNames.All, LivelyBots.RandomOf(state.EventId)).Take(count);
        state.Bots = [.. rivals.Select(static (rival, i) => new BotState
        {
            Id = LivelyBots.IdOf(i, rival.Name),
            Name = rival.Name,
            ConfigIndex = i,
            IconIndex = rival.Look,
            FrameIndex = rival.Look,
        })];
    }

    /// <summary>Plays what hasn't been played yet.</summary>
    /// <param name="nowMs">At most the end of the night.</param>
    public static void Simulate(DartNightState state, DartNightBots bots, long nowMs)
    {
        long before = Math.Max(0, state.LastSimMs - state.StartMs), now = nowMs - state.StartMs;
        if (state.Bots.Count == 0 || now / LivelyBots.TickMs <= before / LivelyBots.TickMs) return;

        var settings = DartNightConfig.Settings;
        (state.LastSimMs, state.LastSimMinute) = (nowMs, (int)(now / MinuteMs));
        foreach (var (i, bot) in state.Bots.Index())
        {
            long lead = LivelyBots.LeadMs(i);
            for (long minute = (before + lead) / MinuteMs + 1; minute <= (now + lead) / MinuteMs; minute++)
                Move(state, bot, bots.GetBotConfig(bot.ConfigIndex), (int)minute, settings);
        }
    }

    /// <summary>The darts that this many further wins in a row would earn.</summary>
    public static long StreakScore(int winstreak, int wins, IReadOnlyList<int> ladder)
    {
        long score = 0;
        for (int i = 0; i < wins; i++) score += ladder[Math.Clamp(winstreak + i, 0, ladder.Count - 1)];
        return score;
    }

    /// <summary>On equal scores the player is ahead.</summary>
    public static List<Entry> BuildRanking(DartNightState state, string playerName, int playerIcon, int playerFrame) =>
    [
        .. state.Bots.Select(static bot => new Entry(false, bot.Id, bot.Name, bot.Score, bot.IconIndex, bot.FrameIndex))
            .Append(new Entry(true, "player", playerName, state.PlayerScore, playerIcon, playerFrame))
            .OrderByDescending(static entry => (entry.Score, entry.IsPlayer))
            .ThenBy(static entry => entry.Id, StringComparer.Ordinal)
            .Select(static (entry, index) => entry with { Rank = index + 1 }),
    ];

    public static int GetPlayerRank(DartNightState state)
    {
        int rank = 1;
        foreach (var bot in state.Bots)
        {
            if (bot.Score > state.PlayerScore) rank++;
        }

        return rank;
    }

    static void Move(DartNightState state, BotState bot, DartNightBots.BotConfig row, int minute, DartNightSettings settings)
    {
        if (bot.IsFinished || row.Progress.Count == 0 || minute < row.WarmupMinutes
            || (bot.Score >= 1 && minute - bot.LastMoveMinute < row.CooldownMinutes)) return;

        float roll = BotRoll.Roll01(state.EventId, bot.ConfigIndex, minute);
        int wins = BotRoll.WeightedRoll(CollectionsMarshal.AsSpan(row.Progress), CollectionsMarshal.AsSpan(row.Probability), roll);
        if (wins < 1)
        {
            bot.Winstreak = 0;
            return;
        }

        long score = bot.Score + StreakScore(bot.Winstreak, wins, state.Multipliers ?? settings.Multipliers);
        bot.Score = (int)Math.Min(score, settings.MaxScore);
        bot.IsFinished = score >= settings.MaxScore;
        bot.Winstreak += wins;
        bot.LastMoveMinute = minute;
    }

    public readonly record struct Entry(bool IsPlayer, string Id, string Name, int Score, int IconIndex, int FrameIndex,
        int Rank = 0);
}
