namespace Core.LiveOps.ProgressOffer;

/// <summary>What rejects a remote document.</summary>
public sealed partial class ProgressOfferSettings
{
    public static void Validate(ProgressOfferBundleDto doc, List<string> problems)
    {
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.FirstInstanceMinutes < 1) problems.Add($"first instance {doc.FirstInstanceMinutes} minutes — must be at least 1");
        CheckRange("start day (0 = Sunday … 6 = Saturday)", doc.StartDay, 6);
        CheckRange("start hour", doc.StartHour, 23);
        CheckRange("start minute", doc.StartMinute, 59);
        CheckRange("end day (0 = Sunday … 6 = Saturday)", doc.EndDay, 6);
        CheckRange("end hour", doc.EndHour, 23);
        CheckRange("end minute", doc.EndMinute, 59);
        if (doc.PayerStages != null && doc.Stages == null)
        {
            problems.Add("payer stages without non-payer stages — the content resolves from the layer that carries "
                + "progress_offer_stages, so this payer track would never run");
        }

        if (doc.Stages != null) ValidateTrack(doc.Stages, "stage", problems);
        if (doc.PayerStages != null) ValidateTrack(doc.PayerStages, "payer stage", problems);

        void CheckRange(string label, int? value, int max)
        {
            if (value < 0 || value > max) problems.Add($"{label} {value} — must be 0..{max}");
        }
    }

    static void ValidateTrack(List<ProgressOfferStageDto?> stages, string label, List<string> problems)
    {
        if (stages.Count == 0) problems.Add($"the {label} track is empty — the offer would sell nothing");
        int highest = 0;
        foreach (var (index, stage) in stages.Index())
        {
            string name = $"{label} {index}";
            if (stage == null)
            {
                problems.Add($"{name} is null");
                continue;
            }

            if (stage.TargetWins < 1) problems.Add($"{name} targets {stage.TargetWins} wins — must be at least 1");
            else if (stage.TargetWins <= highest)
            {
                problems.Add($"{name} targets {stage.TargetWins} wins, not above the previous stage's {highest} — "
                    + "targets are absolute and must strictly increase");
            }

            highest = Math.Max(highest, stage.TargetWins);
            LiveOpsRewardDtos.Validate(stage.Rewards, name, problems, allowEmpty: true);
        }
    }
}
