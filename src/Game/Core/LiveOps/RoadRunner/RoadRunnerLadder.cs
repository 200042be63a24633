using Core.Economy;

namespace Core.LiveOps.RoadRunner;

/// <summary>The steps of a run, from the ground up.</summary>
public readonly record struct RoadRunnerLadder(IReadOnlyList<RoadRunnerStepSnapshot> Steps)
{
    public int StepCount => Steps.Count;

    public bool HasStep(int index) => index >= 0 && index < StepCount;

    /// <summary>Beyond the ends, that of the nearest step.</summary>
    public int RequiredAt(int index) => StepCount > 0 ? Math.Max(1, Steps[Math.Clamp(index, 0, StepCount - 1)].RequiredWinStreak) : 1;

    /// <summary>All wins up to and including that step; 0 below the first.</summary>
    public long GetCumulativeWinStreak(int index) => Steps.Take(index + 1).Sum(static step => (long)step.RequiredWinStreak);

    public List<Reward> RewardsAt(int index) => HasStep(index) ? Reward.ToRewards(Steps[index].Rewards) : [];

    /// <summary>How much of a step is climbed by a player who is there.</summary>
    public float FillOf(int index, RoadRunnerProgress at) =>
        index < at.Step ? 1 : index > at.Step ? 0 : Math.Clamp(at.Wins / (float)RequiredAt(index), 0, 1);
}
