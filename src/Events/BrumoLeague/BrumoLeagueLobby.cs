namespace Core.LiveOps.BrumoLeague;

/// <summary>Fills a week with bots and ranks the player among them. It reads no clock and saves nothing.</summary>
public static class BrumoLeagueLobby
{
    const string PlayerId = "player";
    const long MinuteMs = TimeSpan.MillisecondsPerMinute;
    const int DayMinutes = (int)TimeSpan.MinutesPerDay;

    /// <summary>Bounds the replay of a damaged state.</summary>
    const int LongestWeekMinutes = 366 * DayMinutes;

    /// <summary>Spreads the seeds, so that bots with the same behaviour don't roll alike.</summary>
    const int SeedStride = 397;

    /// <param name="seedSource">The same text and settings give the same lobby.</param>
    public static void GenerateBots(BrumoLeagueState state, BrumoLeagueTier tier, string seedSource)
    {
        state.Bots.Clear();
        state.PlayerLastProgressMs = 0;
        state.PlayerTieBreak = 0;
        state.LastSimTick = 0;
        var league = state.League ?? BrumoLeagueConfig.CaptureLeagueSnapshot(tier);
        int count = Math.Max(0, league.LobbySize - 1);
        int promote = Math.Clamp(league.PromoteCount, 0, count), demote = Math.Clamp(league.DemoteCount, 0, count - promote);

        var random = LivelyBots.RandomOf(seedSource);
        var rivals = LivelyBots.Cast(BrumoLeagueConfig.BotNames, random);
        AddBand(BrumoLeagueBotBand.Promote, promote);
        AddBand(BrumoLeagueBotBand.Mid, count - promote - demote);
        AddBand(BrumoLeagueBotBand.Demote, demote);

        // One place of the demotion zone is left for a player who stays below the line.
        int required = league.DemotionThreshold >= 1 ? count - Math.Max(0, demote - 1) : 0;
        int[] order = BotRoll.Shuffled(Enumerable.Range(0, count + 1), random.Next);
        state.PlayerTieBreak = order[0];
        foreach (var (slot, bot) in state.Bots.Index())
        {
            bot.Required = slot < required;
            bot.TieBreak = order[slot + 1];
        }

        void AddBand(BrumoLeagueBotBand band, int size)
        {
            int[]? sample = SamplePool(tier, band, size, random);
            for (int i = 0; i < size; i++)
            {
                int slot = state.Bots.Count, poolIndex = sample?[i] ?? BrumoLeagueConfig.GetBotPoolIndexForSlot(tier, slot);
                var behaviour = BrumoLeagueConfig.GetBotConfig(tier, band, poolIndex);
                var (name, look) = rivals[slot % rivals.Count];
                state.Bots.Add(new BrumoLeagueBotState
                {
                    Id = $"bot_{slot}",
                    Name = name,
                    Band = band,
                    ConfigIndex = poolIndex,
                    IconIndex = look,
                    FrameIndex = look,
                    Cfg = BrumoLeagueBotConfigSnapshot.Of(behaviour with
                    {
                        WarmupMinutes = LivelyBots.WarmupOf(behaviour.WarmupMinutes, behaviour.CooldownMinutes, random),
                    }),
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

    /// <summary>
    /// Plays all ticks that have ended by then. They are numbered, so a week ends the same whether it is followed live or caught
    /// up in one call. Allocates nothing when none is due.
    /// </summary>
    public static void Simulate(BrumoLeagueState state, long nowMs)
    {
        if (state.Bots.Count == 0) return;

        int tickMinutes = BrumoLeagueConfig.ClampTick(state.League?.SimTickMinutes ?? BrumoLeagueConfig.SimTickMinutes);
        int ticksDue = MinutesUntil(state, state.StartMs < state.EndMs ? Math.Min(nowMs, state.EndMs) : nowMs) / tickMinutes;
        if (state.LastSimTick < ticksDue) PlayTicks(state, ticksDue, tickMinutes);
        state.LastSimMs = nowMs;
    }

    /// <summary>How often a bot can still move, in the hours that it is awake.</summary>
    public static int RemainingMoves(BrumoLeagueConfig.BotConfig cfg, int elapsedMinutes, int durationMinutes)
    {
        int awake = 0;
        for (int day = elapsedMinutes / DayMinutes * DayMinutes; day < durationMinutes; day += DayMinutes)
            awake += Math.Max(0,
                Math.Min(day + DayMinutes - cfg.NightShiftMinutes, durationMinutes) - Math.Max(day, elapsedMinutes));
        return awake / Math.Max(1, cfg.CooldownMinutes);
    }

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

    static int MinutesUntil(BrumoLeagueState state, long ms) =>
        (int)Math.Clamp((ms - state.StartMs) / MinuteMs, 0, LongestWeekMinutes);

    static void PlayTicks(BrumoLeagueState state, int lastTick, int tickMinutes)
    {
        var league = state.League ?? BrumoLeagueConfig.CaptureLeagueSnapshot(state.Tier);
        int maxPoints = BrumoLeagueConfig.MaxPoints, weekMinutes = MinutesUntil(state, state.EndMs);
        int weekSeed = (int)BotRoll.StableHash(state.EventId), promotionLine = league.PromotionThreshold;
        var behaviours = state.Bots.ConvertAll(bot =>
            new Behaviour(bot.Cfg?.ToConfig() ?? BrumoLeagueConfig.GetBotConfig(state.Tier, bot.Band, bot.ConfigIndex)));

        // One place above the promotion line is always kept for the player.
        int freePlaces = league.PromoteCount - 1 - state.Bots.Count(bot => bot.Points >= promotionLine);

        for (int tick = Math.Max(0, state.LastSimTick) + 1; tick <= lastTick; tick++)
        {
            int minute = tick * tickMinutes;
            for (int i = 0; i < behaviours.Count; i++)
            {
                var (bot, behaviour) = (state.Bots[i], behaviours[i]);
                if (!behaviour.MayMove(minute, bot.LastMoveTick * tickMinutes)) continue;

                int need = bot.Required && league.DemotionThreshold >= 1 && weekMinutes >= 1
                    ? league.DemotionThreshold - bot.Points : 0;
                int move = behaviour.Roll(BotRoll.Roll01(weekSeed ^ (bot.ConfigIndex + i * SeedStride), tick),
                    behaviour.UrgencyOf(need, minute, weekMinutes));
                bot.LastMoveTick = tick;
                if (move < 1) continue;

                long points = (long)bot.Points + move;
                if (promotionLine >= 1 && bot.Points < promotionLine && points >= promotionLine)
                {
                    if (freePlaces < 1) continue;
                    freePlaces--;
                }

                points = Math.Min(maxPoints, points);
                if (points > bot.Points) bot.LastProgressMs = state.StartMs + minute * MinuteMs;
                bot.Points = (int)points;
            }
        }

        state.LastSimTick = lastTick;
    }

    /// <summary>One row of the table.</summary>
    public readonly record struct Entry(
        bool IsPlayer, string Id, string Name, int Points, int Rank, int IconIndex, int FrameIndex,
        bool InPromotionZone, bool InDemotionZone, long LastProgressMs, int TieBreak);

    /// <summary>Selects the subset of its moves that a bot rolls from.</summary>
    public enum RollUrgency
    {
        Normal = 0,
        Positive = 1,
        Best = 2,
    }

    sealed class Behaviour(BrumoLeagueConfig.BotConfig config)
    {
        readonly Moves m_all = new([.. config.Progress.Zip(config.Probability)]);
        readonly Moves m_positive = new([.. config.Progress.Zip(config.Probability).Where(static move => move.First > 0)]);
        readonly int m_best = config.Progress.Append(0).Max();

        public bool MayMove(int minute, int lastMoveMinute) =>
            config.IsValid && minute >= config.WarmupMinutes && config.NightShiftMinutes < DayMinutes - minute % DayMinutes
            && (lastMoveMinute <= 0 || minute - lastMoveMinute >= config.CooldownMinutes);

        /// <param name="need">The points that it needs to reach the demotion line.</param>
        public RollUrgency UrgencyOf(int need, int minute, int weekMinutes)
        {
            if (need < 1) return RollUrgency.Normal;
            int movesLeft = RemainingMoves(config, minute, weekMinutes);
            return m_all.Mean * movesLeft >= need ? RollUrgency.Normal
                : m_positive.Mean * movesLeft >= need ? RollUrgency.Positive : RollUrgency.Best;
        }

        public int Roll(float roll01, RollUrgency urgency) => urgency switch
        {
            RollUrgency.Normal => m_all.Roll(roll01),
            RollUrgency.Positive when m_positive.TotalWeight > 0 => m_positive.Roll(roll01),
            _ => m_best,
        };
    }

    sealed class Moves
    {
        readonly int[] m_points;
        readonly float[] m_weights;

        public Moves((int Points, float Weight)[] moves)
        {
            m_points = [.. moves.Select(static move => move.Points)];
            m_weights = [.. moves.Select(static move => MathF.Max(0, move.Weight))];
            TotalWeight = m_weights.Sum();
            Mean = TotalWeight > 0 ? m_points.Zip(m_weights, static (points, weight) => points * weight).Sum() / TotalWeight : 0;
        }

        public float TotalWeight { get; }

        public float Mean { get; }

        public int Roll(float roll01) => BotRoll.WeightedRoll(m_points, m_weights, roll01);
    }
}
