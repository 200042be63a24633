namespace Core.Economy;

/// <summary>How much of a change took place, never negative, and why not all of it.</summary>
public readonly record struct ApplyResult(long AppliedAmount, string? Reason)
{
    public static ApplyResult None(string reason) => new(0, reason);

    public static ApplyResult Full(long delta) => new(Math.Abs(delta), null);
}
