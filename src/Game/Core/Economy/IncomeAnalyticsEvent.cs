/*
 * Reports a grant as "income", each amount under its ResourceNames.IncomeKey;
 * EconomyService.MakeEvent creates it when the change is income.
 */
using Core.Shop.Data;

namespace Core.Economy;

public sealed class IncomeAnalyticsEvent : EconomyLedgerAnalyticsEvent
{
    internal IncomeAnalyticsEvent(EconomyChange change, EconomyTransaction transaction, string? gameGuid)
        : base(change, transaction, gameGuid) { }

    public override string event_name => "income";

    protected override string AmountKey(GameResourceType type) => ResourceNames.IncomeKey(type);
}
