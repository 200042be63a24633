/*
 * Grant, TrySpend and TryPurchase add up what is asked for, apply and settle it inside one
 * GlobalSave step, and report once that step has closed. ApplyDelta sends each amount to a counted
 * balance or to a registered applier, and Apply collects what really changed. The transaction's
 * grant id links it all: it is created if missing, looked up in m_paidGrants, and recorded by
 * Give. A repeated grant is recognised only if it brings the same id.
 */
using Core.Shop.Data;

namespace Core.Economy;

/// <summary>
/// Granting and spending. Each change is saved atomically with its bookkeeping: whenever the program ends, it has happened
/// entirely or not at all.
/// </summary>
public sealed partial class EconomyService
{
    public GrantResult Grant(GameResourceType type, long amount, EconomyTransaction transaction) =>
        Grant([new Reward(type, amount)], transaction);

    /// <summary>Pays the rewards, unless the transaction's grant id has been paid before.</summary>
    public GrantResult Grant(IEnumerable<Reward>? rewards, EconomyTransaction transaction)
    {
        ArgumentNullException.ThrowIfNull(transaction);
        var requested = Reward.Aggregate(rewards);
        if (requested.Count == 0) return GrantResult.Nothing;

        string id = EnsureGrantId(transaction);
        EconomyChange change;
        using (GlobalSave.BeginStep())
        {
            // A duplicate changes no resource but is still settled and reported, with an empty
            // Done list and a result that isn't complete.
            change = IsPaid(id, transaction)
                ? new EconomyChange(IsIncome: true, requested, [], ChangeReasons.Duplicate)
                : Give(requested, transaction);
            Settle(change, transaction);
        }

        Report(change, MakeEvent(change, transaction));
        return new GrantResult(change.IsComplete, change.Reason, id, Emitted: true);
    }

    public SpendResult TrySpend(GameResourceType type, long amount, EconomyTransaction transaction) =>
        TrySpend([new Reward(type, amount)], transaction);

    /// <summary>Takes all costs, or none if a balance is too low. Not idempotent: two calls charge twice.</summary>
    public SpendResult TrySpend(IEnumerable<Reward>? costs, EconomyTransaction transaction)
    {
        ArgumentNullException.ThrowIfNull(transaction);
        var requested = Reward.Aggregate(costs);
        if (requested.Count == 0) return SpendResult.NothingToPay;
        // Checked before the id is created and the step begins, so a refused spend leaves the
        // transaction and the save untouched.
        if (!CanPay(requested)) return SpendResult.Failed;

        string id = EnsureGrantId(transaction);
        EconomyChange change;
        using (GlobalSave.BeginStep())
        {
            change = Take(requested, transaction);
            Settle(change, transaction);
        }

        Report(change, MakeEvent(change, transaction));
        // Success means that the spend went through. An applier may still have taken less than
        // asked, which only the completeness and the reason show.
        return new SpendResult(Success: true, change.IsComplete, change.Reason, id);
    }

    /// <summary>
    /// Takes the price and grants the goods for it, once for each grant id. False if the player can't pay, or if no handler
    /// accepts the price or the goods; then nothing has changed.
    /// </summary>
    public bool TryPurchase(
        GameResourceType costType, long cost, IEnumerable<Reward>? goods, EconomyTransaction transaction, out GrantResult income)
    {
        ArgumentNullException.ThrowIfNull(transaction);
        income = GrantResult.Nothing;
        var price = Reward.Aggregate([new Reward(costType, cost)]);
        var wanted = Reward.Aggregate(goods);
        string id = EnsureGrantId(transaction);
        // With no price, or with goods already paid under this id, nothing is charged. Grant then
        // either gives the goods or answers with a duplicate, and the purchase counts as
        // successful both times.
        if (price.Count == 0 || (wanted.Count > 0 && m_paidGrants.Contains(id)))
        {
            income = Grant(wanted, transaction.Clone());
            return true;
        }

        // Everything that can be known beforehand is checked here, so that the step below has to
        // undo a payment only when the goods turn out to be impossible to give.
        if (!IsRegistered(costType) || !wanted.TrueForAll(good => IsRegistered(good.Type)) || !CanPay(price)) return false;

        EconomyChange paid, given;
        EconomyLedgerAnalyticsEvent? spending;
        using (GlobalSave.BeginStep())
        {
            paid = Take(price, transaction);
            // Made before the goods are given, while only the payment has been applied.
            spending = MakeEvent(paid, transaction);
            given = Give(wanted, transaction);
            // Only goods that fail entirely cancel the purchase. If 2 of 5 lives fit, the full
            // price is kept and the income is marked as incomplete.
            if (wanted.Count > 0 && given.Done.Count == 0)
            {
                // Lives can be full, or switched off: nothing is charged if nothing can be granted.
                foreach (var (type, amount) in paid.Done) ApplyDelta(type, amount, transaction);
                // Give has recorded the id although nothing was given. Left in place, a retry
                // would be taken for a duplicate and return true without any goods.
                m_paidGrants.Remove(id);
                return false;
            }

            Settle(paid, transaction);
            Settle(given, transaction);
        }

        Report(paid, spending);
        if (wanted.Count == 0) return true;
        Report(given, MakeEvent(given, transaction));
        income = new GrantResult(given.IsComplete, given.Reason, id, Emitted: true);
        return true;
    }

    /// <summary>
    /// Writes a new id into the caller's transaction. Granting again with the same object therefore
    /// counts as a duplicate, while a new transaction without an id is a new grant.
    /// </summary>
    static string EnsureGrantId(EconomyTransaction transaction)
    {
        if (string.IsNullOrEmpty(transaction.GrantId)) transaction.GrantId = GrantIds.New();
        return transaction.GrantId;
    }

    bool IsPaid(string grantId, EconomyTransaction transaction)
    {
        if (!m_paidGrants.Contains(grantId)) return false;
        Log.Warning($"[EconomyService] Grant {grantId} ({transaction.Source}) was already applied; not paying it again.");
        return true;
    }

    /// <summary>Checks counted resources only; the others are up to their appliers.</summary>
    bool CanPay(List<Reward> costs) => costs.TrueForAll(cost => !HasBalance(cost.Type) || CanSpend(cost.Type, cost.Amount));

    /// <summary>
    /// Needs the id to be set already. It is recorded even if little or nothing could be applied,
    /// but not for an empty list, so a purchase without goods doesn't use up its id.
    /// </summary>
    EconomyChange Give(List<Reward> rewards, EconomyTransaction transaction)
    {
        var change = Apply(isIncome: true, rewards, transaction);
        if (rewards.Count > 0) m_paidGrants.Add(transaction.GrantId!);
        return change;
    }

    EconomyChange Take(List<Reward> costs, EconomyTransaction transaction)
    {
        transaction.Restore = false;
        return Apply(isIncome: false, costs, transaction);
    }

    EconomyChange Apply(bool isIncome, List<Reward> requested, EconomyTransaction transaction)
    {
        var done = new List<Reward>(requested.Count);
        string? reason = null;
        foreach (var (type, amount) in requested)
        {
            var result = ApplyDelta(type, isIncome ? amount : -amount, transaction);
            // AppliedAmount has no sign, so it is compared with the amount both for grants and
            // spends. If 4 of 10 fit, Done gets 4 and the reason is set; an applier that falls
            // short without a reason counts as clamped.
            if (result.AppliedAmount != amount) reason = ChangeReasons.Merge(reason, result.Reason ?? ChangeReasons.Clamped);
            if (result.AppliedAmount > 0) done.Add(new Reward(type, result.AppliedAmount));
        }

        return new EconomyChange(isIncome, requested, done, reason);
    }

    ApplyResult ApplyDelta(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        // A counted balance takes precedence over an applier registered for the same type.
        if (GetDefinition(type).Balance is IntVariable balance) return ApplyToBalance(balance, delta);
        if (m_appliers.TryGetValue(type, out var applier))
        {
            // An applier that throws counts as having changed nothing, so the remaining resources
            // in the list are still processed and the save step isn't cut short.
            try { return applier.Apply(type, delta, transaction); }
            catch (Exception exception)
            {
                Log.Exception(exception);
                return ApplyResult.None(ChangeReasons.Unregistered);
            }
        }

        Log.Warning($"[EconomyService] No balance or applier registered for {type}; cannot change it by {delta}.");
        return ApplyResult.None(ChangeReasons.Unregistered);
    }

    static ApplyResult ApplyToBalance(IntVariable balance, long delta)
    {
        long before = balance.Value;
        // Int128, because adding a huge delta could overflow a long before the clamp. A balance of
        // 30 with a delta of -50 becomes 0: 30 applied, reason clamped.
        long after = (long)Int128.Clamp((Int128)before + delta, 0, int.MaxValue);
        balance.Value = (int)after;
        long applied = Math.Abs(after - before);
        return new ApplyResult(applied, applied == Math.Abs(delta) ? null : ChangeReasons.Clamped);
    }
}
