using Core.Boosters;
using Core.Economy;
using Core.Lives;
using Core.Shop.Data;

namespace Core.Options;

/// <summary>
/// Coins, boosters and lives. Balances change through the economy, so that each change is reported like a real one.
/// </summary>
sealed class EconomyOptions : DebugOptions
{
    const string Boosters = "Boosters", Lives = "Lives";
    const long MinuteMs = TimeSpan.MillisecondsPerMinute;

    [Option("Economy")]
    public int Gold
    {
        get => GetVar("Int_Coin");
        set => SetBalance(GameResourceType.Coin, value);
    }

    [Option(Boosters, Sort = 26)] public bool AB_BoosterAdForAll_Enabled => BoosterAdForAllFeature.Enabled;

    [Option(Boosters, Sort = 27)] public bool AB_BoosterAdFairyDustRocket_Enabled => BoosterAdFairyDustRocketFeature.Enabled;

    [Option(Boosters, "Sticky Bomb unlimited (min left)", Sort = 33)]
    public long Booster_Sticky_Bomb_Unlimited =>
        (PreLevelUnlimitedApplier.RemainingMs(GameResourceType.BarrageUnlimited) + MinuteMs - 1) / MinuteMs;

    [Option(Boosters, "Sticky Bomb unlimited: end now", Sort = 37)]
    public void Booster_Sticky_Bomb_Unlimited_End() => PreLevelUnlimitedApplier.DebugStop(GameResourceType.BarrageUnlimited);

    [Option(Boosters, "Reset Booster Ad Cooldowns", Sort = 28)]
    public void Reset_Booster_Ad_Cooldowns()
    {
        var keys = new List<string>();
        Config.GetKeys(keys);
        var cooldowns =
            keys.Where(static key => key.StartsWith(Booster.AdCooldownKeyPrefix, StringComparison.Ordinal)).Distinct().ToList();
        foreach (string key in cooldowns) Config.Set(key, 0L, ConfigFlags.Synced);
        Report($"Booster ad cooldowns reset: {cooldowns.Count}");
    }

    [Option(Lives)] public void Add_Life() => LifeService.Instance.DebugAddLives(1);

    [Option(Lives)] public void Remove_Life() => LifeService.Instance.DebugRemoveLife();

    [Option(Lives)] public void Refill_Lives() => LifeService.Instance.DebugRefillToMax();

    [Option(Lives)] public void Grant_Unlimited_1h() => LifeService.Instance.DebugGrantUnlimitedMinutes(60);

    [Option(Lives)] public void Stop_Unlimited() => LifeService.Instance.DebugStopUnlimited();

    [Option(Lives)] public void Zero_Lives() => LifeService.Instance.DebugClearLives();

    [Option(Lives)] public void Regen_Minus_1min() => LifeService.Instance.DebugAdjustRegen(-MinuteMs);

    [Option(Lives)] public void Regen_Plus_1min() => LifeService.Instance.DebugAdjustRegen(MinuteMs);

    [Option(Boosters)]
    static IEnumerable<OptionRow> BoosterRows() =>
    [
        .. AmountRows(GameResourceType.BigBall, "Booster_Big_Cannon", "Big Cannon", 0),
        .. AmountRows(GameResourceType.InfiniteMoves, "Booster_Infinite_Balls", "Infinite Balls", 10),
        .. AmountRows(GameResourceType.Piercing, "Booster_Piercing_Ball", "Piercing Ball", 20),
        .. AmountRows(GameResourceType.FairyDust, "Booster_Fairy_Dust", "Fairy Dust", 23),
        .. AmountRows(GameResourceType.Barrage, "Booster_Sticky_Bomb", "Sticky Bomb", 30, " (pre-level)"),
        .. AmountRows(GameResourceType.Plb02, "Booster_Plb02", "PLB2", 40, " (pre-level, WIP)"),
        .. new[] { 1, 15, 60 }.Select(static minutes => OptionRow.Button(
            $"Booster_Sticky_Bomb_Unlimited_{minutes}m", $"Sticky Bomb unlimited +{minutes}m",
            () => EconomyService.Instance.Grant(GameResourceType.BarrageUnlimited, minutes, AdminTransaction)) with { Sort = 34 }),
    ];

    static IEnumerable<OptionRow> AmountRows(GameResourceType type, string name, string label, int sort, string remark = "")
    {
        yield return OptionRow.Value(name, label + remark, Amount, SetAmount) with { Sort = sort, Min = 0, Max = 999 };
        foreach (int more in new[] { 1, 5 })
        {
            var plus = OptionRow.Button($"{name}_Plus{more}", $"{label} +{more}", () => SetAmount(Amount() + more));
            yield return plus with { Sort = sort };
        }

        int Amount() => (int)EconomyService.Instance.GetBalance(type);

        void SetAmount(int amount)
        {
            SetBalance(type, amount);
            Report($"{type} -> {Amount()}");
        }
    }

    static void SetBalance(GameResourceType type, long target)
    {
        var economy = EconomyService.Instance;
        long change = Math.Max(target, 0) - economy.GetBalance(type);
        if (change > 0) economy.Grant(type, change, AdminTransaction);
        else if (change < 0) economy.TrySpend(type, -change, AdminTransaction);
    }
}
