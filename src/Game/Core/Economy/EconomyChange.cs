namespace Core.Economy;

/// <summary>A completed grant or spend.</summary>
/// <param name="IsIncome">A grant, not a spend.</param>
/// <param name="Requested">What was asked for, one entry for each type.</param>
/// <param name="Done">What was given or taken of it.</param>
/// <param name="Reason">Why that is less than requested; null if it isn't.</param>
sealed record EconomyChange(bool IsIncome, List<Reward> Requested, List<Reward> Done, string? Reason)
{
    public bool IsComplete => Reason == null;
}
