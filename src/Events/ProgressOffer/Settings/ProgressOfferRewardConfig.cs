namespace Core.LiveOps.ProgressOffer;

/// <summary>An authored track, between the remote document and the default table.</summary>
public sealed class ProgressOfferRewardConfig : DataAsset
{
    [Authored] List<ProgressOfferStageSnapshot> m_stages = [];

    public bool HasStages => m_stages.Count > 0;

    public ProgressOfferBundleDto Document => field ??= new()
    {
        Stages = HasStages
            ? [.. m_stages.Select(static s => new ProgressOfferStageDto(s.TargetWins, LiveOpsRewardDtos.From(s.Rewards)))] : null,
    };

    public static ProgressOfferBundleDto BuildLocalDocument(
        ProgressOfferRewardConfig? nonPayer, ProgressOfferRewardConfig? payer, int contentVersion) => new()
        {
            ContentVersion = Math.Max(0, contentVersion),
            Stages = nonPayer != null ? nonPayer.Document.Stages : null,
            PayerStages = nonPayer != null && nonPayer.HasStages && payer != null ? payer.Document.Stages : null,
        };
}
