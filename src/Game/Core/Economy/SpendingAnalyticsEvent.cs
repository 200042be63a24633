/*
 * Reports a change that isn't income as "spending", each amount under its
 * ResourceNames.SpendingKey; EconomyService.MakeEvent picks it over the income event.
 */
using Core.Shop.Data;

namespace Core.Economy;

public sealed class SpendingAnalyticsEvent : EconomyLedgerAnalyticsEvent
{
    internal SpendingAnalyticsEvent(EconomyChange change, EconomyTransaction transaction, string? gameGuid)
        : base(change, transaction, gameGuid) { }

    public override string event_name => "spending";

    protected override string AmountKey(GameResourceType type) => ResourceNames.SpendingKey(type);
}
