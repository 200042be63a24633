using Core.Shop.Data;

namespace Core.LiveOps.ProgressOffer;

/// <summary>What a new progress offer would start with. The weekly window is in UTC, and its days count from Sunday.</summary>
public sealed partial class ProgressOfferSettings : LiveOpsSettings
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
}
