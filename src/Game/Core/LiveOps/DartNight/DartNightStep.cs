using Core.Economy;

namespace Core.LiveOps.DartNight;

/// <summary>
/// A step of the track: it begins at one score and takes a number of further darts. The default value means no step.
/// </summary>
public readonly record struct DartNightStep(int Index, int StartProgress, int Requirement, IReadOnlyList<Reward> Rewards)
{
    public int TargetProgress => StartProgress + Requirement;

    public bool IsValid => Requirement > 0;
}
