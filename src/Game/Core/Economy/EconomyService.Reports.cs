/*
 * Carries a finished change to the rest of the game. Settle feeds coin amounts to the counters and
 * saves, MakeEvent builds the analytics event while the balances are current, and Report sends
 * that event, tells the ad network and raises Changed. All of them read the same EconomyChange,
 * whose IsIncome flag picks the direction.
 */
using System.Globalization;
using Core.LiveOps.DailyTask;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;

namespace Core.Economy;

/// <summary>Notifications of a change. A failure here is logged and rolls nothing back.</summary>
public sealed partial class EconomyService
{
    /// <summary>Finishes a change: counts its coins for daily tasks and offers, and saves everything.</summary>
    static void Settle(EconomyChange change, EconomyTransaction transaction)
    {
        try
        {
            foreach (var (type, amount) in change.Done)
            {
                // The counters take an int, so a larger amount is capped: 3,000,000,000 coins
                // count as 2,147,483,647.
                if (type == GameResourceType.Coin) CountCoins(change.IsIncome, (int)Math.Min(amount, int.MaxValue), transaction);
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }

        // Stands outside the try so that the change is saved even when counting its coins has
        // failed.
        GlobalSave.SaveToDisk();
    }

    static void CountCoins(bool isIncome, int amount, EconomyTransaction transaction)
    {
        if (!isIncome) MonetizationCounters.BumpGoldSpent(amount);
        if (isIncome) DailyTaskService.Instance.AddCounter("coin_collected", amount, transaction.Announcement);
        else DailyTaskService.Instance.AddCounter("coin_spent", amount, AnnouncementSource.ProgressInstant);
    }

    /// <summary>Captures the current balances, so that the event can be sent later.</summary>
    static EconomyLedgerAnalyticsEvent? MakeEvent(EconomyChange change, EconomyTransaction transaction)
    {
        try
        {
            // An explicit id wins; the current attempt's is used only if the transaction asks for
            // it, otherwise the event carries none.
            string? gameGuid = transaction.GameGuid ?? (transaction.AutoGameGuid ? CurrentAttempt.Id : null);
            EconomyLedgerAnalyticsEvent evt = change.IsIncome
                ? new IncomeAnalyticsEvent(change, transaction, gameGuid)
                : new SpendingAnalyticsEvent(change, transaction, gameGuid);
            evt.FreezeBalances();
            return evt;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return null;
        }
    }

    void Report(EconomyChange change, EconomyLedgerAnalyticsEvent? evt)
    {
        TalvenAnalytics.SendEvent(evt);
        // Amounts in Done carry no direction, so a spend is negated here: 50 coins spent are sent
        // as "COINS" with "-50".
        foreach (var (type, amount) in change.Done) ReportToAdNetwork(type, change.IsIncome ? amount : -amount);
        // Goes through Requested, not Done, so listeners also hear of a type of which nothing was
        // applied.
        foreach (var (type, _) in change.Requested) Listeners.Notify(Changed, type);
    }

    static void ReportToAdNetwork(GameResourceType type, long signedAmount)
    {
        string kind = type switch
        {
            GameResourceType.Coin => "COINS",
            GameResourceType.DartToken => "TOKENS",
            GameResourceType.Life => "ENERGY",
            _ => "OTHER",
        };
        // Caught for each call, so that one failure doesn't keep Report from the remaining
        // resources and the Changed listeners.
        try
        {
            AppLovinMaxService.TrackGameEvent(
                "virtual_resource_transaction", "value", signedAmount.ToString(CultureInfo.InvariantCulture),
                "resource_type", kind);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }
}
