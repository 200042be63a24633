/*
 * Copies old config balances into their currencies' variables at creation and flags each currency
 * handled, all within one save step. Amounts above zero then go out together as one income event,
 * without raising Changed.
 */
namespace Core.Economy;

/// <summary>Balances that older versions kept elsewhere move into their variables, once.</summary>
public sealed partial class EconomyService
{
    const string MigrationFlagPrefix = "economy_migrated_";

    void MigrateOldBalances()
    {
        var migrated = new List<Reward>();
        using (GlobalSave.BeginStep())
        {
            foreach (var currency in m_currencies)
            {
                string flag = MigrationFlagPrefix + currency.Type;
                // An entry without a balance gets no flag, so it is tried again at the next start.
                if (currency.Balance == null || currency.LegacyConfigKey == "" || Config.Get(flag, false)) continue;
                // Without an old value the present one stays.
                if (Config.TryGet(currency.LegacyConfigKey, out int old))
                {
                    // The old value replaces the present one even when it is 0, though a 0 isn't
                    // reported.
                    currency.Balance.Value = old;
                    if (old > 0) migrated.Add(new Reward(currency.Type, old));
                }

                Config.Set(flag, true);
            }

            GlobalSave.SaveToDisk();
        }

        if (migrated.Count == 0) return;
        var transaction = EconomyTransaction.For("migration", PaymentMethod.Auto).WithGrant(GrantIds.New()).WithGameGuid(null);
        TalvenAnalytics.SendEvent(MakeEvent(new EconomyChange(IsIncome: true, migrated, migrated, Reason: null), transaction));
    }
}
