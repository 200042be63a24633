using Core.Shop.Data;

namespace Core.Economy;

/// <summary>Takes and gives a resource that is more than a count.</summary>
public interface IResourceApplier
{
    /// <param name="type">One that it is registered for.</param>
    /// <param name="delta">Above zero for a grant, below for a price.</param>
    /// <param name="transaction">Why.</param>
    ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction);
}
