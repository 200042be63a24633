using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.DartNight;

/// <summary>What a new night would start with.</summary>
public sealed class DartNightSettings : LiveOpsSettings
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

    /// <summary>One problem rejects the whole document; warnings are about values that are repaired or merely odd.</summary>
    public static void Validate(DartNightBundleDto doc, List<string> problems, List<string>? warnings = null)
    {
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.DurationMinutes < 1) problems.Add($"duration {doc.DurationMinutes} minutes — must be at least 1");
        if (doc.UnlockLevel < 1) warnings?.Add($"unlock level {doc.UnlockLevel} — runs as 1");
        if (doc.BotCount is < 0 or > MaxBotCount) warnings?.Add($"bot count {doc.BotCount} — clamped to 0..{MaxBotCount}");

        if (doc.Multipliers is []) problems.Add("the multiplier ladder is empty — a level win would score nothing");
        foreach (var (index, multiplier) in (doc.Multipliers ?? []).Index())
        {
            if (multiplier < 1) problems.Add($"multiplier {index} is {multiplier} — must be at least 1");
        }

        if (doc.Steps != null) ValidateSteps(doc.Steps, doc.MaxScore, problems, warnings);
        foreach (var (index, rank) in (doc.RankRewards ?? []).Index())
        {
            if (rank == null) problems.Add($"rank {index + 1} is null");
            else LiveOpsRewardDtos.Validate(rank.Rewards, $"rank {index + 1}", problems, allowEmpty: true);
        }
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

    static void ValidateSteps(List<DartNightStepDto?> steps, int? maxScore, List<string> problems, List<string>? warnings)
    {
        if (steps.Count == 0) problems.Add("the track is empty — the night would have nothing to climb");
        int highest = 0;
        foreach (var (index, step) in steps.Index())
        {
            string label = $"step {index}";
            if (step == null)
            {
                problems.Add($"{label} is null");
                continue;
            }

            if (step.TargetScore <= highest)
            {
                problems.Add($"{label} targets {step.TargetScore}, not above the previous step's {highest} — "
                    + "targets are cumulative and must strictly increase");
            }

            highest = Math.Max(highest, step.TargetScore);
            if (step.Rewards is not { Count: > 0 }) warnings?.Add($"{label} grants nothing");
            LiveOpsRewardDtos.Validate(step.Rewards, label, problems, allowEmpty: true);
        }

        if (maxScore < highest) warnings?.Add($"the last step targets {highest}, above the max score {maxScore}");
    }
}

/// <summary>A step of the track in a document. Its target counts from the start of the night.</summary>
public sealed record DartNightStepDto(
    [property: JsonPropertyName("s")] int TargetScore, [property: JsonPropertyName("r")] List<LiveOpsRewardDto>? Rewards);
