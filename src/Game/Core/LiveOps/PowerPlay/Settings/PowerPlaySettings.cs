using static Core.LiveOps.PowerPlay.PowerPlayBotTable;

namespace Core.LiveOps.PowerPlay;

/// <summary>The tuning of the race: an accepted remote document over the shipped asset over the defaults.</summary>
public sealed partial class PowerPlaySettings : LiveOpsSettings
{
    const int DefaultBotCount = 4;

    public static IReadOnlyList<string> DefaultBotNames { get; } =
    [
        "SolarFlare", "ThunderPaw", "CometTail", "RocketRex", "PlasmaPete", "GadgetGus", "DuneDaisy", "SandySpin", "TurboTess",
        "NitroNico", "ZippyZoe", "SkidSam", "PistonPia", "BreezyBo", "DashDeniz", "CoralKid", "WheelieWil",
        "MotoMina", "GullGlider",
        "PedalPaz", "RevRosa", "SprocketSu", "TideRider", "VroomVera", "AxleAda", "BumperBen", "CruiserCem",
        "DriftDora", "FlashFinn",
        "GearGia", "HubcapHal", "IndyIvy", "KartKaya", "LapLeo", "MilesMae", "NimbleNed", "OctaneOz", "PitStopPip", "QuickQuin",
        "RallyRui", "SparkSena", "TorqueTom", "UTurnUma", "WaveWanda", "YoYoYara", "ZoomZeki", "HaloHopper", "JoltJuniper",
    ];

    PowerPlaySettings(PowerPlayBundleDto? remote, PowerPlayBundleDto? local)
    {
        ContentVersion = Number(static doc => doc.ContentVersion, 1, least: 1);
        UnlockLevel = Number(static doc => doc.UnlockLevel, 20, least: 1);
        SessionDurationMinutes = Number(static doc => doc.SessionDurationMinutes, 120, least: 1);
        SessionCutoffMinutes = Number(static doc => doc.SessionCutoffMinutes, 0);
        MaxWinCount = Number(static doc => doc.MaxWinCount, 2, least: 1);
        SuccessCooldownMinutes = Number(static doc => doc.SuccessCooldownMinutes, 60);
        FailCooldownMinutes = Number(static doc => doc.FailCooldownMinutes, 30);
        StartPopupSuppressionMinutes = Number(static doc => doc.StartPopupSuppressionMinutes, 30);
        JoinInfiniteLivesMinutes = Number(static doc => doc.JoinInfiniteLivesMinutes, 60);
        BotCount = Number(static doc => doc.BotCount, DefaultBotCount);
        FailEndsWindow = remote?.FailEndsWindow ?? local?.FailEndsWindow ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        BotNames = (remote?.BotNames ?? local?.BotNames) is { } names
            ? [.. names.OfType<string>().Where(static name => !string.IsNullOrWhiteSpace(name))] : DefaultBotNames;
        BotTiers = remote?.BotTiers is { } tiers ? [.. ToTiers(tiers)] : Tiers;
        BotTierSource = remote?.BotTiers != null ? LiveOpsConfigSource.Remote : LiveOpsConfigSource.Defaults;
        Source = remote?.RankRewards != null ? LiveOpsConfigSource.Remote
            : local?.RankRewards is { Count: > 0 } ? LiveOpsConfigSource.Asset : LiveOpsConfigSource.Defaults;
        Race = new PowerPlayRaceContent
        {
            ContentVersion = ContentVersion,
            NormalWinPoints = Number(static doc => doc.NormalWinPoints, 1),
            HardWinPoints = Number(static doc => doc.HardWinPoints, 3),
            SuperHardWinPoints = Number(static doc => doc.SuperHardWinPoints, 5),
            RankRewards =
            [
                .. (remote?.RankRewards ?? local?.RankRewards ?? [])
                    .Select(static rank =>
                        new PowerPlayRankRewardSnapshot { Rewards = LiveOpsRewardDtos.ToShopRewards(rank?.Rewards) }),
            ],
        };

        int Number(Func<PowerPlayBundleDto, int?> member, int byDefault, int least = 0) =>
            Math.Max(least, (remote != null ? member(remote) : null) ?? (local != null ? member(local) : null) ?? byDefault);
    }

    public int UnlockLevel { get; }
    public int SessionDurationMinutes { get; }

    /// <summary>No session starts within this many minutes of the end of a day.</summary>
    public int SessionCutoffMinutes { get; }

    /// <summary>Won sessions a day.</summary>
    public int MaxWinCount { get; }

    public bool FailEndsWindow { get; }
    /// <summary>Has no effect: a day opens after the first level of a launch.</summary>
    public bool StartsAtAppOpen { get; }

    public int SuccessCooldownMinutes { get; }
    public int FailCooldownMinutes { get; }
    public int StartPopupSuppressionMinutes { get; }
    public int JoinInfiniteLivesMinutes { get; }
    public int BotCount { get; }
    public IReadOnlyList<string> BotNames { get; }
    public IReadOnlyList<BotTier> BotTiers { get; }

    public LiveOpsConfigSource BotTierSource { get; }

    /// <summary>Points and prizes. A session keeps the one that it started with.</summary>
    public PowerPlayRaceContent Race { get; }

    public static PowerPlaySettings Resolve(PowerPlayBundleDto? remote, PowerPlayBundleDto? local)
    {
        List<string> problems = [];
        if (remote != null) Validate(remote, problems);
        return new(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    static IEnumerable<BotTier> ToTiers(List<PowerPlayBotTierDto?> tiers)
    {
        int nextMin = 1;
        foreach (var tier in tiers.OfType<PowerPlayBotTierDto>())
        {
            int max = tier.MaxLevel ?? int.MaxValue;
            var bots = (tier.Bots ?? []).OfType<PowerPlayBotDto>().Select(static bot =>
                new BotConfig(bot.Progress ?? [], bot.Probability ?? [], bot.CooldownMinutes ?? 0, bot.WarmupMinutes ?? 0));
            yield return new BotTier(tier.MinLevel ?? nextMin, max, tier.MaxScore ?? 0, [.. bots]);
            nextMin = int.CreateSaturating(max + 1L);
        }
    }
}
