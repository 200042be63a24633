namespace Core.LiveOps.RoadRunner;

/// <summary>The tuning of the streak ladder: an accepted remote document over the shipped asset over the defaults.</summary>
public sealed class RoadRunnerSettings : LiveOpsSettings
{
    const int DefaultUnlockLevel = 25, DefaultDurationMinutes = 4320;

    RoadRunnerSettings(RoadRunnerBundleDto? remote, RoadRunnerBundleDto? local)
    {
        ContentVersion = Math.Max(0, remote?.ContentVersion ?? local?.ContentVersion ?? 1);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? DefaultUnlockLevel);
        DurationMs = Math.Max(1, remote?.DurationMinutes ?? local?.DurationMinutes ?? DefaultDurationMinutes)
            * TimeSpan.MillisecondsPerMinute;
        Steps =
        [
            .. (remote?.Steps ?? local?.Steps ?? []).OfType<RoadRunnerStepDto>().Select(static step => new RoadRunnerStepSnapshot
            {
                RequiredWinStreak = Math.Max(1, step.RequiredWinStreak),
                Chest = step.Chest,
                Rewards = LiveOpsRewardDtos.ToShopRewards(step.Rewards),
            }),
        ];
        Source = remote?.Steps != null ? LiveOpsConfigSource.Remote
            : Steps.Count > 0 ? LiveOpsConfigSource.Asset : LiveOpsConfigSource.Defaults;
    }

    public int UnlockLevel { get; }
    public long DurationMs { get; }
    public IReadOnlyList<RoadRunnerStepSnapshot> Steps { get; }

    public static RoadRunnerSettings Resolve(RoadRunnerBundleDto? remote, RoadRunnerBundleDto? local)
    {
        List<string> problems = [];
        if (remote != null) Validate(remote, problems);
        return new(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    static void Validate(RoadRunnerBundleDto doc, List<string> problems)
    {
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.DurationMinutes < 1) problems.Add($"duration {doc.DurationMinutes} minutes — must be at least 1");
        if (doc.Steps is []) problems.Add("the ladder is empty — no run could roll");
        foreach (var (index, step) in (doc.Steps ?? []).Index())
        {
            string label = $"step {index}";
            if (step == null) problems.Add($"{label} is null");
            if (step?.RequiredWinStreak < 1) problems.Add($"{label} needs a win streak of {step.RequiredWinStreak} — must be at least 1");
            if (step != null && !Enum.IsDefined(step.Chest))
                problems.Add($"{label} has chest colour {step.Chest}, which this build has no artwork for");
            LiveOpsRewardDtos.Validate(step?.Rewards, label, problems, allowEmpty: true);
        }
    }
}
