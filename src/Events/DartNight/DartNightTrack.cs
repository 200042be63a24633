using Core.Economy;

namespace Core.LiveOps.DartNight;

/// <summary>The rewards that a night's score earns on its way up.</summary>
public sealed class DartNightTrack
{
    readonly List<DartNightStep> m_steps = [];

    public DartNightTrack(IEnumerable<RewardStepSnapshot?> table)
    {
        int previous = 0;
        foreach (var step in table)
        {
            int target = step?.TargetScore ?? previous;
            m_steps.Add(
                new DartNightStep(m_steps.Count, previous, Math.Max(1, target - previous), Reward.ToRewards(step?.Rewards)));
            previous = target;
        }
    }

    public IReadOnlyList<DartNightStep> Steps => m_steps;

    public int StepCount => m_steps.Count;

    public int MaxProgress => GetStepAt(StepCount - 1).TargetProgress;

    public bool HasNextStep(int progress) => progress < MaxProgress;

    /// <summary>The step that is being climbed; beyond the end, the last one.</summary>
    public DartNightStep GetStep(int progress)
    {
        int index = m_steps.FindIndex(step => step.StartProgress <= progress && progress < step.TargetProgress);
        return GetStepAt(index >= 0 ? index : StepCount - 1);
    }

    public DartNightStep GetStepAt(int index) => index >= 0 && index < StepCount ? m_steps[index] : default;

    public void GetClaimableStepIndices(int score, List<int> claimed, List<int> result)
    {
        result.Clear();
        foreach (var step in m_steps)
        {
            if (step.TargetProgress <= score && !claimed.Contains(step.Index)) result.Add(step.Index);
        }
    }

    /// <summary>What these steps pay together.</summary>
    public List<Reward> BuildRewards(IEnumerable<int> indices) =>
        Reward.Aggregate(indices.SelectMany(index => m_steps[index].Rewards));
}

/// <summary>
/// A step of the track: it begins at one score and takes a number of further darts. The default value means no step.
/// </summary>
public readonly record struct DartNightStep(int Index, int StartProgress, int Requirement, IReadOnlyList<Reward> Rewards)
{
    public int TargetProgress => StartProgress + Requirement;

    public bool IsValid => Requirement > 0;
}
