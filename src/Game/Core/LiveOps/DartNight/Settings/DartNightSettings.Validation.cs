namespace Core.LiveOps.DartNight;

/// <summary>Problems reject a document; warnings are about values that are repaired or merely odd.</summary>
public sealed partial class DartNightSettings
{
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
