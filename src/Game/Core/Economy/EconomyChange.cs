namespace Core.Economy;

/// <summary>One grant or one payment, as it took place.</summary>
/// <param name="IsIncome">Given, not taken.</param>
/// <param name="Requested">What was asked for, one entry for each type.</param>
/// <param name="Done">What was given or taken of it.</param>
/// <param name="Reason">Why that isn't all; null if it is.</param>
sealed record EconomyChange(bool IsIncome, List<Reward> Requested, List<Reward> Done, string? Reason)
{
    public bool IsComplete => Reason == null;
}
