using Core.Shop.Data;

namespace Core.LiveOps.DartNight;

/// <summary>What a new night would start with.</summary>
public sealed partial class DartNightSettings : LiveOpsSettings
{
    const int MaxBotCount = 49;

    static readonly (int Target, int Coins)[] s_defaultStepTable =
        [(10, 150), (25, 250), (45, 300), (70, 450), (100, 600), (140, 800), (190, 1200)];

    static readonly int[] s_defaultRankCoins = [1000, 700, 500];

    DartNightSettings(DartNightBundleDto? remote, DartNightBundleDto? local)
    {
        ContentVersion = Math.Max(1, remote?.ContentVersion ?? local?.ContentVersion ?? 1);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? 55);
        DurationMinutes = Math.Max(1, remote?.DurationMinutes ?? local?.DurationMinutes ?? 4320);
        BotCount = Math.Clamp(remote?.BotCount ?? local?.BotCount ?? 20, 0, MaxBotCount);
        MaxScore = Math.Max(1, remote?.MaxScore ?? local?.MaxScore ?? 24316);
        AutoStart = remote?.AutoStart ?? local?.AutoStart ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        AutoJoin = remote?.AutoJoin ?? local?.AutoJoin ?? true;
        Multipliers = (remote?.Multipliers ?? local?.Multipliers) is { Count: > 0 } ladder ? ladder : DefaultMultipliers;
        Steps = BuildSteps(remote?.Steps ?? local?.Steps);
        RankRewards = BuildRankRewards(remote?.RankRewards ?? local?.RankRewards);
        Source = remote?.Steps != null ? LiveOpsConfigSource.Remote
            : local?.Steps is { Count: > 0 } ? LiveOpsConfigSource.Asset
            : LiveOpsConfigSource.Defaults;
    }

    public static IReadOnlyList<int> DefaultMultipliers { get; } = [1, 5, 10, 20, 100];

    public int UnlockLevel { get; }

    public int DurationMinutes { get; }

    public int BotCount { get; }

    /// <summary>The highest score that bots reach.</summary>
    public int MaxScore { get; }

    public bool AutoStart { get; }

    public bool StartsAtAppOpen { get; }

    public bool AutoJoin { get; }

    /// <summary>The darts of the first, second and further wins in a row.</summary>
    public IReadOnlyList<int> Multipliers { get; }

    public IReadOnlyList<RewardStepSnapshot> Steps { get; }

    public IReadOnlyList<RankRewardSnapshot> RankRewards { get; }

    public static DartNightSettings Resolve(DartNightBundleDto? remote, DartNightBundleDto? local)
    {
        var problems = new List<string>();
        if (remote != null) Validate(remote, problems);
        return new DartNightSettings(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    public List<RewardStepSnapshot> CaptureStepSnapshot() =>
    [
        .. from step in Steps
           select new RewardStepSnapshot { TargetScore = step.TargetScore, Rewards = LiveOpsRewardDtos.Copy(step.Rewards) },
    ];

    public List<RankRewardSnapshot> CaptureRankRewardSnapshot() =>
        [.. RankRewards.Select(static rank => new RankRewardSnapshot { Rewards = LiveOpsRewardDtos.Copy(rank.Rewards) })];

    static List<RewardStepSnapshot> BuildSteps(List<DartNightStepDto?>? dtos)
    {
        var steps = (dtos ?? []).OfType<DartNightStepDto>()
            .Select(static dto => (dto.TargetScore, LiveOpsRewardDtos.ToShopRewards(dto.Rewards)));
        if (!steps.Any()) steps = s_defaultStepTable.Select(static row => (row.Target, Coins(row.Coins)));
        return [.. steps.Select(static step => new RewardStepSnapshot { TargetScore = step.Item1, Rewards = step.Item2 })];
    }

    static List<RankRewardSnapshot> BuildRankRewards(List<DartNightRankRewardDto?>? dtos)
    {
        var ranks = dtos?.Select(static dto => LiveOpsRewardDtos.ToShopRewards(dto?.Rewards)) ?? s_defaultRankCoins.Select(Coins);
        return [.. ranks.Select(static rewards => new RankRewardSnapshot { Rewards = rewards })];
    }

    static List<ShopReward> Coins(int amount) => [new() { Type = GameResourceType.Coin, Amount = amount }];
}
