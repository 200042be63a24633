using Core.Economy;

namespace Core.LiveOps.RoadRunner;

/// <summary>The steps of a run, from the ground up.</summary>
public readonly record struct RoadRunnerLadder(IReadOnlyList<RoadRunnerStepSnapshot> Steps)
{
    public int StepCount => Steps.Count;

    /// <summary>Builds the ladder from an asset alone, ignoring the remote document.</summary>
    public static RoadRunnerLadder From(RoadRunnerConfig asset) => new(RoadRunnerSettings.Resolve(null, asset.Document).Steps);

    public bool HasStep(int index) => index >= 0 && index < StepCount;

    /// <summary>The wins that a step requires; the index is clamped.</summary>
    public int RequiredAt(int index) =>
        StepCount > 0 ? Math.Max(1, Steps[Math.Clamp(index, 0, StepCount - 1)].RequiredWinStreak) : 1;

    /// <summary>All wins up to and including that step; 0 for one that the ladder doesn't have.</summary>
    public long GetCumulativeWinStreak(int index) =>
        HasStep(index) ? Steps.Take(index + 1).Sum(static step => (long)step.RequiredWinStreak) : 0;

    /// <summary>The total wins of a player at that position.</summary>
    public long ToRunningTotal(RoadRunnerProgress at) =>
        GetCumulativeWinStreak(Math.Min(at.Step, StepCount) - 1) + Math.Max(0, at.Wins);

    public List<Reward> RewardsAt(int index) => HasStep(index) ? Reward.ToRewards(Steps[index].Rewards) : [];

    /// <summary>How much of a step is filled for a player at that position.</summary>
    public float FillOf(int index, RoadRunnerProgress at) =>
        index < at.Step ? 1 : index > at.Step ? 0 : Math.Clamp(at.Wins / (float)RequiredAt(index), 0, 1);
}
