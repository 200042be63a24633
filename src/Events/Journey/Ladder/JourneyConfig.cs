/*
 * Serves the authored ladder as a JourneyBundleDto, so that JourneyLadder.Resolve can read it in
 * the same form as a remote one. Settings that have a lower bound are raised to it on reading, not
 * in the asset.
 */
namespace Core.LiveOps.Journey;

/// <summary>The ladder that ships with the game. It runs unless a remote document replaces it.</summary>
public sealed class JourneyConfig : DataAsset
{
    [Authored] int m_featureUnlockLevel = JourneyLadder.DefaultFeatureUnlockLevel;
    [Authored] int m_metaPrefetchLeadLevels = JourneyLadder.DefaultMetaPrefetchLeadLevels;
    [Authored] int m_contentVersion = JourneyLadder.DefaultContentVersion;

    [Authored] public List<MilestoneData> Milestones { get; private set; } = [];

    [Authored] public int SilentClaimMaxLevel { get; private set; } = JourneyLadder.DefaultSilentClaimMaxLevel;

    public int FeatureUnlockLevel => Math.Max(m_featureUnlockLevel, 1);

    public int MetaPrefetchLeadLevels => Math.Max(m_metaPrefetchLeadLevels, 0);

    public int ContentVersion => Math.Max(m_contentVersion, 1);

    /// <summary>
    /// Built at the first read and kept, so later changes to the fields or to Milestones don't show
    /// in it.
    /// </summary>
    public JourneyBundleDto Document => field ??= new()
    {
        ContentVersion = ContentVersion,
        FeatureUnlockLevel = FeatureUnlockLevel,
        SilentClaimMaxLevel = SilentClaimMaxLevel,
        MetaPrefetchLeadLevels = MetaPrefetchLeadLevels,
        Milestones = [.. Milestones.Select(JourneyMilestoneDto.From)],
    };
}
