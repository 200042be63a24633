/*
 * Chooses the gift for a returning player. FindTier takes the tier with the most days among those
 * the absence covers, so with the built-in tiers 20 days earn the 14-day gift and 6 days earn
 * null. The order of tiers in the document doesn't matter.
 */
using Core.Shop.Data;

namespace Core.LiveOps.WelcomeBack;

/// <summary>The tiers of the comeback gift: those of the remote document, or the built-in ones if it has none.</summary>
public static class WelcomeBackConfig
{
    static readonly LiveOpsDocument<WelcomeBackConfigDto> s_document = new("welcome_back_config", WelcomeBackService.LogTag);

    static readonly GameResourceType[] s_boosters =
    [
        GameResourceType.FairyDust, GameResourceType.Barrage, GameResourceType.Piercing, GameResourceType.BigBall,
        GameResourceType.InfiniteMoves,
    ];

    /// <summary>
    /// The first tier, for example, gives 2000 coins, 720 minutes of infinite lives and 2 of each
    /// booster in s_boosters.
    /// </summary>
    public static IReadOnlyList<WelcomeBackTier> DefaultTiers { get; } =
        [Tier(7, 2000, 720, 2), Tier(14, 5000, 1440, 3), Tier(30, 10000, 4320, 5)];

    /// <summary>
    /// Tiers that ToTier rejects are dropped one by one; if none is left the result is null, and
    /// Tiers falls back to the built-in list.
    /// </summary>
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
