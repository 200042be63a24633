using Core.Economy;

namespace Core.LiveOps.DartNight;

/// <summary>Hands over the steps of the track that have been reached.</summary>
public sealed class DartNightRewardSequence : EndRewardSequence<DartNightService>
{
    int[] m_shownSteps = [];

    protected override ResultsSlot Results => Hub.DartNightResults;

    protected override string Detail => DartNightService.ResultsKindSteps;

    protected override bool IsDue() => Feature.HasActiveEvent && Feature.GetClaimableSteps().Count > 0;

    protected override IReadOnlyList<Reward> TakeRewards() =>
        Feature.Track.BuildRewards(m_shownSteps = [.. Feature.GetClaimableSteps()]);

    protected override void OnClaim()
    {
        foreach (int step in m_shownSteps) Feature.ClaimStep(step);
    }
}
