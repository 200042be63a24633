/*
 * Turns elapsed time into a count of due ticks and replays those not yet played, bot by bot.
 * Behaviour decides whether a bot may move and how urgently it rolls, and Moves holds the weighted
 * points behind a roll. Each roll is seeded from the event id, the bot and the tick, never from
 * the clock, so the number of calls doesn't change the outcome. Points, progress times and the
 * last tick played are written back into the state, and the next call continues from there.
 */
namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// The bots play in numbered ticks, so a week ends the same whether it is followed live or caught up in one call.
/// </summary>
public static partial class BrumoLeagueLobby
{
    const long MinuteMs = TimeSpan.MillisecondsPerMinute;
    const int DayMinutes = (int)TimeSpan.MinutesPerDay;

    /// <summary>Bounds the replay of a damaged state.</summary>
    const int LongestWeekMinutes = 366 * DayMinutes;

    /// <summary>Spreads the seeds, so that bots with the same behaviour don't roll alike.</summary>
    const int SeedStride = 397;

    /// <summary>Selects the subset of its moves that a bot rolls from.</summary>
    public enum RollUrgency
    {
        /// <summary>
        /// Rolls from all moves, those without points included.
        /// </summary>
        Normal = 0,
        Positive = 1,
        /// <summary>
        /// Takes the highest move without rolling.
        /// </summary>
        Best = 2,
    }

    /// <summary>Plays all ticks that have ended by then. Allocates nothing when none is due.</summary>
    public static void Simulate(BrumoLeagueState state, long nowMs)
    {
        if (state.Bots.Count == 0) return;

        // The week's own snapshot goes first, because stored tick numbers only keep their meaning
        // while the tick length stays the same.
        int tickMinutes = BrumoLeagueConfig.ClampTick(state.League?.SimTickMinutes ?? BrumoLeagueConfig.SimTickMinutes);
        // Time after the week's end adds no ticks. Only whole ticks count: 25 minutes at 10
        // minutes a tick give 2.
        int ticksDue = MinutesUntil(state, state.StartMs < state.EndMs ? Math.Min(nowMs, state.EndMs) : nowMs) / tickMinutes;
        if (state.LastSimTick < ticksDue) PlayTicks(state, ticksDue, tickMinutes);
        state.LastSimMs = nowMs;
    }

    /// <summary>How often a bot can still move, in the hours that it is awake.</summary>
    public static int RemainingMoves(BrumoLeagueConfig.BotConfig cfg, int elapsedMinutes, int durationMinutes)
    {
        // Each day, counted from the week's start, ends with the night shift. Take 600 minutes
        // elapsed of 2880, a night shift of 480 and a cooldown of 60: the first day leaves 960 -
        // 600 = 360 minutes, the second 960, so 1320 / 60 = 22 moves.
        int awake = 0;
        for (int day = elapsedMinutes / DayMinutes * DayMinutes; day < durationMinutes; day += DayMinutes)
            awake += Math.Max(0,
                Math.Min(day + DayMinutes - cfg.NightShiftMinutes, durationMinutes) - Math.Max(day, elapsedMinutes));
        return awake / Math.Max(1, cfg.CooldownMinutes);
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
                // Tick 0 is never played, so a LastMoveTick of 0 means that the bot hasn't moved
                // yet and has no cooldown to wait for.
                if (!behaviour.MayMove(minute, bot.LastMoveTick * tickMinutes)) continue;

                // Only required bots are pushed towards the demotion line. A need of 0 or less
                // leaves the roll at normal urgency.
                int need = bot.Required && league.DemotionThreshold >= 1 && weekMinutes >= 1
                    ? league.DemotionThreshold - bot.Points : 0;
                int move = behaviour.Roll(BotRoll.Roll01(weekSeed ^ (bot.ConfigIndex + i * SeedStride), tick),
                    behaviour.UrgencyOf(need, minute, weekMinutes));
                // Set before the checks below, so a move that brings nothing or is refused still
                // costs the cooldown.
                bot.LastMoveTick = tick;
                if (move < 1) continue;

                // Added as long, so the sum can't overflow before it is capped.
                long points = (long)bot.Points + move;
                if (promotionLine >= 1 && bot.Points < promotionLine && points >= promotionLine)
                {
                    // The whole move is dropped, not cut short. With the line at 100 and no free
                    // place, a bot at 95 that rolls 10 stays at 95.
                    if (freePlaces < 1) continue;
                    freePlaces--;
                }

                points = Math.Min(maxPoints, points);
                // Uses the tick's time instead of the current one, so catching up gives the same
                // tie order as live play. A bot already at the cap keeps its earlier time.
                if (points > bot.Points) bot.LastProgressMs = state.StartMs + minute * MinuteMs;
                bot.Points = (int)points;
            }
        }

        state.LastSimTick = lastTick;
    }

    sealed class Behaviour(BrumoLeagueConfig.BotConfig config)
    {
        readonly Moves m_all = new([.. config.Progress.Zip(config.Probability)]);
        readonly Moves m_positive = new([.. config.Progress.Zip(config.Probability).Where(static move => move.First > 0)]);
        /// <summary>
        /// The added 0 keeps Max from failing on an empty list and the result from going below
        /// zero.
        /// </summary>
        readonly int m_best = config.Progress.Append(0).Max();

        public bool MayMove(int minute, int lastMoveMinute) =>
            config.IsValid && minute >= config.WarmupMinutes && config.NightShiftMinutes < DayMinutes - minute % DayMinutes
            && (lastMoveMinute <= 0 || minute - lastMoveMinute >= config.CooldownMinutes);

        /// <param name="need">The points that it needs to reach the demotion line.</param>
        public RollUrgency UrgencyOf(int need, int minute, int weekMinutes)
        {
            if (need < 1) return RollUrgency.Normal;
            int movesLeft = RemainingMoves(config, minute, weekMinutes);
            // Picks the mildest urgency whose expected total covers the need. With 10 moves left,
            // a mean of 2 and a positive mean of 4, a need of 15 is Normal, 30 is Positive and 50
            // is Best.
            return m_all.Mean * movesLeft >= need ? RollUrgency.Normal
                : m_positive.Mean * movesLeft >= need ? RollUrgency.Positive : RollUrgency.Best;
        }

        /// <summary>
        /// Positive falls through to the best move when no positive move has any weight to roll
        /// with.
        /// </summary>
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
            // The expected points of one roll: points 0, 2, 5 with weights 1, 2, 1 give 9 / 4 =
            // 2.25. Without any weight it is 0, which avoids a division by zero.
            Mean = TotalWeight > 0 ? m_points.Zip(m_weights, static (points, weight) => points * weight).Sum() / TotalWeight : 0;
        }

        public float TotalWeight { get; }

        public float Mean { get; }

        public int Roll(float roll01) => BotRoll.WeightedRoll(m_points, m_weights, roll01);
    }
}
