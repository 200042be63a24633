/*
 * Turns an EconomyChange and its transaction into the parameters of an analytics event. The base
 * constructor adds them all; the two sealed classes supply only the event name and the key for
 * each amount. EconomyService chooses the class by IsIncome, freezes the balances on the new event
 * and sends it.
 */
using Core.Shop.Data;

namespace Core.Economy;

/// <summary>
/// Also made for a duplicate grant, which pays nothing: the event then has applied false and the
/// reason "duplicate".
/// </summary>
public sealed class IncomeAnalyticsEvent : EconomyLedgerAnalyticsEvent
{
    internal IncomeAnalyticsEvent(EconomyChange change, EconomyTransaction transaction, string? gameGuid)
        : base(change, transaction, gameGuid) { }

    public override string event_name => "income";

    protected override string AmountKey(GameResourceType type) => ResourceNames.IncomeKey(type);
}

public sealed class SpendingAnalyticsEvent : EconomyLedgerAnalyticsEvent
{
    internal SpendingAnalyticsEvent(EconomyChange change, EconomyTransaction transaction, string? gameGuid)
        : base(change, transaction, gameGuid) { }

    public override string event_name => "spending";

    protected override string AmountKey(GameResourceType type) => ResourceNames.SpendingKey(type);
}

/// <summary>One entry of the player's ledger: what was given or taken, and why.</summary>
public abstract class EconomyLedgerAnalyticsEvent : AnalyticsEvent
{
    /// <summary>
    /// Calls AmountKey before the body of a derived constructor has run, so an override must not
    /// depend on anything set there.
    /// </summary>
    private protected EconomyLedgerAnalyticsEvent(EconomyChange change, EconomyTransaction transaction, string? gameGuid)
    {
        // Amounts are those requested, not those done: if only 40 of 100 coins fit below the
        // limit, the event says 100, with applied false and the reason "clamped".
        foreach (var (type, amount) in change.Requested) AddParameter(new(AmountKey(type), amount));
        AddParameter(new("source", transaction.Source ?? ""));
        AddParameter(EventParameter.NullableString("source_id", transaction.SourceId));
        AddParameter(new("payment", transaction.Payment.ToContractString()));
        AddParameter(new("grant_id", transaction.GrantId ?? ""));
        AddParameter(new("applied", change.IsComplete));
        AddParameter(EventParameter.NullableString("applied_reason", change.Reason));
        // False for a spend, whatever the transaction says.
        AddParameter(new("restore", change.IsIncome && transaction.Restore));
        AddParameter(EventParameter.NullableString("liveops_name", transaction.LiveOpsName));
        AddParameter(EventParameter.NullableString("liveops_id", transaction.LiveOpsId));
        AddParameter(EventParameter.NullableString("offer_type", transaction.OfferType));
        AddParameter(EventParameter.NullableString("offer_instance_id", transaction.OfferInstanceId));
        AddParameter(EventParameter.NullableString("purchase_guid", transaction.PurchaseGuid));
        AddParameter(EventParameter.NullableString("product_id", transaction.ProductId));
        AddParameter(EventParameter.NullableString("game_guid", gameGuid));
    }

    /// <summary>Ledger entries go to our own analytics only.</summary>
    public override bool SendToThirdParty => false;

    protected abstract string AmountKey(GameResourceType type);
}
