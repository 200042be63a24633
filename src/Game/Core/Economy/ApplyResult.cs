namespace Core.Economy;

/// <summary>The amount that was applied, never negative, and the reason if it was less than requested.</summary>
public readonly record struct ApplyResult(long AppliedAmount, string? Reason)
{
    public static ApplyResult None(string reason) => new(0, reason);

    public static ApplyResult Full(long delta) => new(Math.Abs(delta), null);
}
