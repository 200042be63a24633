using System.Text.Json.Serialization;
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.WelcomeBack;

/// <summary>
/// Saved Your Spot: a gift for a player who has been away for days. One that waits is only replaced by a richer one.
/// </summary>
public sealed class WelcomeBackService : Service<WelcomeBackService>
{
    public const string LogTag = "[WelcomeBack]";

    /// <summary>Not synced: the absence is measured per device.</summary>
    readonly SavedState<State> m_state = new("welcome_back_state", LogTag, ConfigFlags.NoSync);

    public bool HasPendingReward => WelcomeBackFeature.Enabled && GetPendingRewards().Count > 0;

    public string DebugStatus
    {
        get
        {
            var state = m_state.Value;
            string source = WelcomeBackConfig.RemoteTiers != null ? "remote" : "built-in";
            string entered = state.LastEnterMs > 0 ? $"{(NowMs - state.LastEnterMs) / TimeSpan.MillisecondsPerHour}h ago" : "never";
            string pending = state.PendingDay > 0
                ? $"pending day {state.PendingDay} ({GetPendingRewards().Count} reward types)" : "nothing pending";
            return $"{(WelcomeBackFeature.Enabled ? "on" : "OFF")}, tiers: {WelcomeBackConfig.Tiers.Count} ({source}), "
                + $"last enter {entered}, {pending}";
        }
    }

    static long NowMs => TimeUtility.UnixMilliseconds;

    public override void OnCreate() => m_state.Load();

    public override void OnLateCreate() => CheckAndStamp(NowMs);

    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus) CheckAndStamp(NowMs);
    }

    public void CheckAndStamp(long now)
    {
        var state = m_state.Value;
        if (state.LastEnterMs > 0 && WelcomeBackFeature.Enabled
            && WelcomeBackConfig.FindTier((now - state.LastEnterMs) / TimeSpan.MillisecondsPerDay) is { } tier
            && tier.ReturnDay > state.PendingDay)
        {
            state.PendingDay = tier.ReturnDay;
            state.PendingGrantId = GrantIds.New();
        }

        state.LastEnterMs = now;
        m_state.Save();
        MenuFlows.Enqueue<WelcomeBackRewardSequence>(); // the menu may be open already
    }

    public List<Reward> GetPendingRewards() => Reward.Aggregate(WelcomeBackConfig.FindTier(m_state.Value.PendingDay)?.Rewards);

    /// <param name="rewards">As they were shown.</param>
    public void ClaimPendingReward(IReadOnlyList<Reward> rewards)
    {
        var state = m_state.Value;
        if (state.PendingDay <= 0) return;
        EconomyService.Instance.Grant(rewards, EconomyTransaction.For("welcome_back", PaymentMethod.Free)
            .WithSourceId(state.PendingDay).WithGrant(state.PendingGrantId).WithAnnouncement(AnnouncementSource.ResultClaim));
        state.PendingDay = 0;
        state.PendingGrantId = null;
        m_state.Save();
    }

    /// <summary>The gift comes with the next focus.</summary>
    public void DebugSetAwayDays(int days)
    {
        m_state.Value.LastEnterMs = NowMs - Math.Max(0, days) * TimeSpan.MillisecondsPerDay;
        m_state.Save();
    }

    public void DebugReset()
    {
        m_state.Value = new State();
        m_state.Save();
    }

    sealed class State
    {
        /// <summary>When the game last got the focus; 0 for never.</summary>
        public long LastEnterMs { get; set; }

        /// <summary>The day of the tier that waits; 0 for none.</summary>
        public int PendingDay { get; set; }

        public string? PendingGrantId { get; set; }
    }
}

/// <summary>The tiers of the comeback gift: those of the remote document, or the built-in ones if it has none.</summary>
public static class WelcomeBackConfig
{
    static readonly LiveOpsDocument<WelcomeBackConfigDto> s_document = new("welcome_back_config", WelcomeBackService.LogTag);

    static readonly GameResourceType[] s_boosters =
    [
        GameResourceType.FairyDust, GameResourceType.Barrage, GameResourceType.Piercing, GameResourceType.BigBall,
        GameResourceType.InfiniteMoves,
    ];

    public static IReadOnlyList<WelcomeBackTier> DefaultTiers { get; } =
        [Tier(7, 2000, 720, 2), Tier(14, 5000, 1440, 3), Tier(30, 10000, 4320, 5)];

    public static IReadOnlyList<WelcomeBackTier>? RemoteTiers =>
        s_document.Doc?.Tiers?.Select(static dto => dto?.ToTier()).OfType<WelcomeBackTier>().ToList() is { Count: > 0 } tiers
            ? tiers : null;

    public static IReadOnlyList<WelcomeBackTier> Tiers => RemoteTiers ?? DefaultTiers;

    /// <summary>The highest tier that this many days away have earned.</summary>
    public static WelcomeBackTier? FindTier(long days) =>
        Tiers.Where(tier => tier.ReturnDay <= days).MaxBy(static tier => tier.ReturnDay);

    static WelcomeBackTier Tier(int day, int coins, int livesMinutes, int boosters) => new(day,
    [
        new() { Type = GameResourceType.Coin, Amount = coins },
        new() { Type = GameResourceType.InfiniteLives, Amount = livesMinutes },
        .. s_boosters.Select(type => new ShopReward { Type = type, Amount = boosters }),
    ]);
}

/// <summary>The document of the comeback gift.</summary>
public sealed record WelcomeBackConfigDto([property: JsonPropertyName("tiers")] List<WelcomeBackTierDto?>? Tiers);

/// <summary>The gift for that many days away.</summary>
public sealed record WelcomeBackTier(int ReturnDay, IReadOnlyList<ShopReward> Rewards);

/// <summary>One tier in the document.</summary>
public sealed record WelcomeBackTierDto(
    [property: JsonPropertyName("day")] int Day, [property: JsonPropertyName("r")] List<LiveOpsRewardDto?>? Rewards)
{
    /// <summary>Null if it pays nothing, or needs no absence.</summary>
    public WelcomeBackTier? ToTier()
    {
        var rewards = LiveOpsRewardDtos.ToShopRewards(Rewards?.Where(LiveOpsRewardDtos.IsPayable));
        return Day > 0 && rewards.Count > 0 ? new WelcomeBackTier(Day, rewards) : null;
    }
}
