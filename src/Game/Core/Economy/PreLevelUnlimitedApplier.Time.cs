/*
 * Answers every grant or price with the Unregistered reason, and does nothing on ticks.
 */
using Core.Shop.Data;

namespace Core.Economy;

public sealed partial class PreLevelUnlimitedApplier
{
    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction) => ApplyResult.None(ChangeReasons.Unregistered);

    public void Tick(EconomyService economy) { }
}
