using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.RoadRunner;

/// <summary>The tuning of the streak ladder: an accepted remote document over the shipped asset over the defaults.</summary>
public sealed class RoadRunnerSettings : LiveOpsSettings
{
    public const int DefaultUnlockLevel = 25, DefaultDurationMinutes = 4320;

    static readonly LiveOpsSettingsCache<RoadRunnerBundleDto, RoadRunnerSettings> s_cache = new(RoadRunnerBundle.Document, Resolve);

    static RoadRunnerBundleDto? s_backup;

    RoadRunnerSettings(RoadRunnerBundleDto? remote, RoadRunnerBundleDto? local)
    {
        ContentVersion = Math.Max(0, remote?.ContentVersion ?? local?.ContentVersion ?? 1);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? DefaultUnlockLevel);
        DurationMinutes = Math.Max(1, remote?.DurationMinutes ?? local?.DurationMinutes ?? DefaultDurationMinutes);
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        Steps =
        [
            .. (remote?.Steps ?? local?.Steps ?? []).OfType<RoadRunnerStepDto>().Select(static step => new RoadRunnerStepSnapshot
            {
                RequiredWinStreak = Math.Max(1, step.RequiredWinStreak),
                Chest = step.IsKnownChest ? step.Chest : ChestColor.Blue,
                Rewards = LiveOpsRewardDtos.ToShopRewards(step.Rewards),
            }),
        ];
        Source = remote?.Steps != null ? LiveOpsConfigSource.Remote
            : HasSteps ? LiveOpsConfigSource.Asset : LiveOpsConfigSource.Defaults;
    }

    public static RoadRunnerSettings Current => s_cache.Get(s_backup);

    public int UnlockLevel { get; }
    public int DurationMinutes { get; }
    public long DurationMs => DurationMinutes * TimeSpan.MillisecondsPerMinute;
    public bool StartsAtAppOpen { get; }
    public IReadOnlyList<RoadRunnerStepSnapshot> Steps { get; }
    public bool HasSteps => Steps.Count > 0;

    /// <param name="contentVersion">What analytics reports for runs on this asset.</param>
    public static void SetBackup(RoadRunnerConfig? asset, int contentVersion)
    {
        var backup = asset != null ? asset.BuildBackupDocument(contentVersion) : null;

        // The cache compares by reference, and would log a rejected document again.
        if (backup != s_backup) s_backup = backup;
    }

    public static RoadRunnerSettings Resolve(RoadRunnerBundleDto? remote, RoadRunnerBundleDto? local)
    {
        List<string> problems = [];
        Validate(remote, problems, warnings: null);
        return new(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    public static void Validate(RoadRunnerBundleDto? doc, List<string> problems, List<string>? warnings)
    {
        if (doc == null) return;
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.DurationMinutes < 1) problems.Add($"duration {doc.DurationMinutes} minutes — must be at least 1");
        if (doc.UnlockLevel < 1) warnings?.Add($"unlock level {doc.UnlockLevel} — runs as 1");
        if (doc.Steps is []) problems.Add("the ladder is empty — no run could roll");
        foreach (var (index, step) in (doc.Steps ?? []).Index())
        {
            if (step == null) problems.Add($"step {index} is null");
            else ValidateStep(step, $"step {index}", problems, warnings);
        }
    }

    public static List<RoadRunnerStepSnapshot> CopySteps(IEnumerable<RoadRunnerStepSnapshot?>? steps) =>
    [
        .. (steps ?? []).Select(static step => new RoadRunnerStepSnapshot
        {
            RequiredWinStreak = step?.RequiredWinStreak ?? 1,
            Chest = step?.Chest ?? ChestColor.Blue,
            Rewards = LiveOpsRewardDtos.Copy(step?.Rewards),
        }),
    ];

    /// <summary>Gives a run that was saved without its steps those of the revision that it started on.</summary>
    public static bool BackfillLegacyLadder(RoadRunnerState state, RoadRunnerBundleDto? legacyDocument)
    {
        if (!state.HasEvent || state.Steps != null) return false;
        state.Steps = CopySteps(Resolve(null, legacyDocument).Steps);
        state.ContentVersion = state.ConfigVersion;
        return true;
    }

    static void ValidateStep(RoadRunnerStepDto step, string label, List<string> problems, List<string>? warnings)
    {
        if (step.RequiredWinStreak < 1)
            problems.Add($"{label} needs a win streak of {step.RequiredWinStreak} — must be at least 1");
        if (!step.IsKnownChest) problems.Add($"{label} has chest colour {step.Chest}, which this build has no artwork for");
        if (step.Rewards is not { Count: > 0 }) warnings?.Add($"{label} grants nothing");
        LiveOpsRewardDtos.Validate(step.Rewards, label, problems, allowEmpty: true);
    }
}

/// <summary>The remote document of the streak ladder.</summary>
public static class RoadRunnerBundle
{
    public static LiveOpsDocument<RoadRunnerBundleDto> Document { get; } =
        new("road_runner_config", RoadRunnerEventController.LogTag);

    public static void ClearCache() => Document.ClearCache();
}

/// <summary>A document of the streak ladder. What it leaves out comes from the layer below it.</summary>
public sealed record RoadRunnerBundleDto
{
    const JsonIgnoreCondition WhenAbsent = JsonIgnoreCondition.WhenWritingNull;

    [JsonPropertyName("road_runner_content_version"), JsonIgnore(Condition = WhenAbsent)]
    public int? ContentVersion { get; init; }

    [JsonPropertyName("road_runner_unlock_level"), JsonIgnore(Condition = WhenAbsent)]
    public int? UnlockLevel { get; init; }

    [JsonPropertyName("road_runner_duration_minutes"), JsonIgnore(Condition = WhenAbsent)]
    public int? DurationMinutes { get; init; }

    [JsonPropertyName("road_runner_starts_at_app_open"), JsonIgnore(Condition = WhenAbsent)]
    public bool? StartsAtAppOpen { get; init; }

    [JsonPropertyName("road_runner_steps"), JsonIgnore(Condition = WhenAbsent)]
    public List<RoadRunnerStepDto?>? Steps { get; init; }
}

/// <summary>One step of a document.</summary>
public sealed record RoadRunnerStepDto(
    [property: JsonPropertyName("w")] int RequiredWinStreak,
    [property: JsonPropertyName("c")] ChestColor Chest,
    [property: JsonPropertyName("r")] IReadOnlyList<LiveOpsRewardDto?>? Rewards)
{
    [JsonIgnore] public bool IsKnownChest => Enum.IsDefined(Chest);
}

/// <summary>One step of the ladder, as it is authored and as a run saves it.</summary>
public sealed class RoadRunnerStepSnapshot
{
    /// <summary>Wins in a row since the step below, not a running total.</summary>
    [Authored] public int RequiredWinStreak { get; set; } = 1;

    [Authored] public ChestColor Chest { get; set; }
    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
