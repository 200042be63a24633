using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.ProgressOffer;

/// <summary>What a new progress offer would start with. The weekly window is in UTC, and its days count from Sunday.</summary>
public sealed class ProgressOfferSettings : LiveOpsSettings
{
    static readonly (int Wins, int Coins)[] s_defaultStageTable =
        [(3, 150), (6, 250), (10, 400), (15, 600), (21, 900), (28, 1300), (36, 2000)];

    ProgressOfferSettings(ProgressOfferBundleDto? remote, ProgressOfferBundleDto? local)
    {
        ContentVersion = Math.Max(0, remote?.ContentVersion ?? local?.ContentVersion ?? 1);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? 21);
        AutoStart = remote?.AutoStart ?? local?.AutoStart ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        MinRemainingMinutes = Math.Max(0, remote?.MinRemainingMinutes ?? local?.MinRemainingMinutes ?? 180);
        FirstInstanceMinutes = Math.Max(1, remote?.FirstInstanceMinutes ?? local?.FirstInstanceMinutes ?? 4320);
        DailyReshowEnabled = remote?.DailyReshowEnabled ?? local?.DailyReshowEnabled ?? true;
        DailyReshowCooldownMinutes = Math.Max(0, remote?.DailyReshowCooldownMinutes ?? local?.DailyReshowCooldownMinutes ?? 1440);
        StartDay = Math.Clamp(remote?.StartDay ?? local?.StartDay ?? 5, 0, 6);
        StartHour = Math.Clamp(remote?.StartHour ?? local?.StartHour ?? 8, 0, 23);
        StartMinute = Math.Clamp(remote?.StartMinute ?? local?.StartMinute ?? 0, 0, 59);
        EndDay = Math.Clamp(remote?.EndDay ?? local?.EndDay ?? 1, 0, 6);
        EndHour = Math.Clamp(remote?.EndHour ?? local?.EndHour ?? 8, 0, 23);
        EndMinute = Math.Clamp(remote?.EndMinute ?? local?.EndMinute ?? 0, 0, 59);

        // Both tracks come from the same layer.
        (var content, Source) = remote?.Stages != null ? (remote, LiveOpsConfigSource.Remote)
            : local?.Stages is { Count: > 0 } ? (local, LiveOpsConfigSource.Asset)
            : (null, LiveOpsConfigSource.Defaults);
        Stages = Convert(content?.Stages);
        PayerStages = content?.PayerStages is { Count: > 0 } payerStages ? Convert(payerStages) : Stages;
    }

    public int UnlockLevel { get; }
    public bool AutoStart { get; }
    public bool StartsAtAppOpen { get; }

    /// <summary>A weekly window with less time left isn't joined.</summary>
    public int MinRemainingMinutes { get; }

    public int FirstInstanceMinutes { get; }
    public bool DailyReshowEnabled { get; }
    public int DailyReshowCooldownMinutes { get; }
    public int StartDay { get; }
    public int StartHour { get; }
    public int StartMinute { get; }
    public int EndDay { get; }
    public int EndHour { get; }
    public int EndMinute { get; }
    public IReadOnlyList<ProgressOfferStageSnapshot> Stages { get; }
    public IReadOnlyList<ProgressOfferStageSnapshot> PayerStages { get; }

    public static ProgressOfferSettings Resolve(ProgressOfferBundleDto? remote, ProgressOfferBundleDto? local)
    {
        var problems = new List<string>();
        if (remote != null) Validate(remote, problems);
        return new ProgressOfferSettings(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    public IReadOnlyList<ProgressOfferStageSnapshot> GetStages(bool payer) => payer ? PayerStages : Stages;

    static List<ProgressOfferStageSnapshot> Convert(List<ProgressOfferStageDto?>? dtos)
    {
        var stages = (dtos ?? []).OfType<ProgressOfferStageDto>();
        if (!stages.Any())
            stages = s_defaultStageTable.Select(static row =>
                new ProgressOfferStageDto(row.Wins, [new(GameResourceType.Coin, row.Coins)]));
        return
        [
            .. from stage in stages
               select new ProgressOfferStageSnapshot
               {
                   TargetWins = stage.TargetWins,
                   Rewards = LiveOpsRewardDtos.ToShopRewards(stage.Rewards),
               },
        ];
    }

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

/// <summary>One stage in a document. Its wins count from the start of the offer, not from the stage before.</summary>
public sealed record ProgressOfferStageDto(
    [property: JsonPropertyName("w")] int TargetWins, [property: JsonPropertyName("r")] List<LiveOpsRewardDto>? Rewards);
