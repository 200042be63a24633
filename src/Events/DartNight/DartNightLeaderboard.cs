using System.Runtime.InteropServices;
using Engine.Maths;

namespace Core.LiveOps.DartNight;

/// <summary>Makes the rivals of a night, lets them play minute by minute, and ranks the player among them.</summary>
public static class DartNightLeaderboard
{
    public static void GenerateBots(DartNightState state, DartNightBots bots, int count)
    {
        var random = new Rng(BotRoll.StableHash(state.EventId));
        var rivals = BotCast.Draw(BotNames.All, random.Below).Take(count).ToList();

        // Equal scores stand in the order of the ids, so these mustn't tell who is strong.
        int[] strengths = BotRoll.Shuffled(Enumerable.Range(0, rivals.Count), random);
        state.Bots = [.. rivals.Select((rival, i) => new BotState
        {
            Id = $"bot_{i}",
            Name = rival.Name,
            ConfigIndex = strengths[i],
            Behaviour = bots.GetBotConfig(strengths[i]),
            IconIndex = rival.Look,
            FrameIndex = rival.Look,
        })];
    }

    /// <summary>Plays what hasn't been played yet, up to the end of the night.</summary>
    public static void Simulate(DartNightState state, long nowMs)
    {
        long before = Math.Max(state.StartMs, state.LastSimMs), now = Math.Min(nowMs, state.EndMs);
        if (state.Bots.Count == 0 || (now - state.StartMs) / BotClock.TickMs <= (before - state.StartMs) / BotClock.TickMs) return;

        var settings = DartNightConfig.Settings;
        for (int i = 0; i < state.Bots.Count; i++)
        {
            long startMs = BotClock.StartOf(i, state.StartMs);
            int reached = (int)((now - startMs) / TimeSpan.MillisecondsPerMinute);
            for (int minute = (int)((before - startMs) / TimeSpan.MillisecondsPerMinute) + 1; minute <= reached; minute++)
                Move(state, state.Bots[i], minute, settings);
        }

        state.LastSimMs = now;
        state.LastSimMinute = (int)((now - state.StartMs) / TimeSpan.MillisecondsPerMinute);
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

    static void Move(DartNightState state, BotState bot, int minute, DartNightSettings settings)
    {
        if (bot.IsFinished || bot.Behaviour is not { Progress.Count: > 0 } row || minute < row.WarmupMinutes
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
