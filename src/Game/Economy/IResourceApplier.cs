using Core.Shop.Data;

namespace Core.Economy;

/// <summary>Grants and spends a resource that isn't a plain balance.</summary>
public interface IResourceApplier
{
    /// <param name="type">One that it is registered for.</param>
    /// <param name="delta">Above zero for a grant, below for a price.</param>
    /// <param name="transaction">Why.</param>
    ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction);
}

/// <summary>The amount that was applied, never negative, and the reason if it was less than requested.</summary>
public readonly record struct ApplyResult(long AppliedAmount, string? Reason)
{
    public static ApplyResult None(string reason) => new(0, reason);

    public static ApplyResult Full(long delta) => new(Math.Abs(delta), null);
}
