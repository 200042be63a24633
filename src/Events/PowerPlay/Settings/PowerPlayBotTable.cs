namespace Core.LiveOps.PowerPlay;

/// <summary>How fast the rivals are, by the player's level, unless a remote document brings its own tiers.</summary>
public static class PowerPlayBotTable
{
    public static IReadOnlyList<BotTier> Tiers { get; } =
    [
        new(151, 300, 62, [
            Bot(.24f, .05f, .34f, .37f, 2, 2), Bot(.39f, .05f, .42f, .14f, 2, 5),
            Bot(.62f, .04f, .09f, .25f, 3, 7), Bot(.82f, .04f, .03f, .11f, 5, 6)]),
        new(301, 675, 54, [
            Bot(.32f, .03f, .42f, .23f, 2, 3), Bot(.5f, .03f, .42f, .05f, 2, 3),
            Bot(.46f, .04f, .11f, .39f, 5, 6), Bot(.86f, .03f, .07f, .04f, 4, 8)]),
        new(676, 1200, 54, [
            Bot(.33f, .03f, .45f, .19f, 2, 1), Bot(.48f, .03f, .46f, .03f, 2, 3),
            Bot(.65f, .03f, .09f, .23f, 4, 3), Bot(.82f, .05f, .03f, .1f, 6, 7)]),
        new(1201, 2000, 67, [
            Bot(.22f, .04f, .25f, .49f, 2, 2), Bot(.35f, .03f, .44f, .18f, 2, 5),
            Bot(.6f, .05f, .11f, .24f, 3, 3), Bot(.79f, .03f, .03f, .15f, 6, 6)]),
        new(2001, 3000, 74, [
            Bot(.1f, .03f, .27f, .6f, 2, 2), Bot(.3f, .03f, .39f, .28f, 2, 4),
            Bot(.46f, .05f, .1f, .39f, 3, 7), Bot(.72f, .04f, .05f, .19f, 5, 6)]),
        new(3001, int.MaxValue, 92, [
            new([0, 1, 2, 3, 5], [.01f, .03f, .03f, .8f, .13f], 2, 3), Bot(.19f, .05f, .19f, .57f, 2, 3),
            Bot(.12f, .08f, .15f, .65f, 3, 7), Bot(.55f, .03f, .1f, .32f, 5, 8)]),
    ];

    /// <summary>Only the upper ends count, so the first tier also serves all levels below it.</summary>
    public static int TierIndexForLevel(IReadOnlyList<BotTier> tiers, int level)
    {
        int index = 0;
        while (index < tiers.Count - 1 && tiers[index].MaxLevel < level) index++;
        return index;
    }

    public static BotTier TierAt(IReadOnlyList<BotTier> tiers, int index) =>
        tiers.Count > 0 ? tiers[Math.Clamp(index, 0, tiers.Count - 1)] : new(0, 0, 0, []);

    /// <summary>A field that is larger than the tier takes its bots again from the first.</summary>
    public static BotConfig BotAt(BotTier tier, int index) =>
        tier.Bots.Length > 0 ? tier.Bots[index % tier.Bots.Length] : new([], [], 0, 0);

    public static int SmallestTierSize(IReadOnlyList<BotTier> tiers, int fallback) =>
        tiers.Count > 0 ? Math.Max(1, tiers.Min(static tier => tier.Bots.Length)) : fallback;

    static BotConfig Bot(float none, float one, float two, float three, int cooldown, int warmup) =>
        new([0, 1, 2, 3], [none, one, two, three], cooldown, warmup);

    public readonly record struct BotTier(int MinLevel, int MaxLevel, int MaxScore, BotConfig[] Bots);

    /// <param name="Progress">The points that a minute can bring.</param>
    /// <param name="Probability">The weight of each.</param>
    public readonly record struct BotConfig(int[] Progress, float[] Probability, int CooldownMinutes, int WarmupMinutes);
}
