/*
 * Pairs an opening event with a closing event through m_openContext. SendPopupOpen stores the
 * context and the start time; SendPopupClose takes the context away, so a second close, or one
 * after an opening without a booster, sends nothing.
 */
using Core.Analytics.Popups;
using Core.Economy;
using Core.Gameplay;
using Engine.Loop;

namespace Core.UI;

/// <summary>Reports each opening and closing. An analytics failure never breaks the popup.</summary>
public sealed partial class PurchaseBoosterPopup
{
    const string PopupName = "purchase_booster";

    string? m_openSource;
    PopupContext? m_openContext;
    double m_openRealtime;

    /// <summary>Null unless the player has closed the popup.</summary>
    string? m_closeMethod;

    bool m_shopOpened;

    static bool IsShopOpen => UIController.Instance != null && UIController.Instance.ShopUI.IsShown;

    static void Report(Action send)
    {
        try { send(); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    /// <summary>
    /// The reset comes before the check for a booster, so nothing is left over from the previous
    /// showing. OnClosed relies on it too: a stale m_closeMethod could select a booster.
    /// </summary>
    void SendPopupOpen() => Report(() =>
    {
        (m_openContext, m_closeMethod, m_shopOpened) = (null, null, false);
        if (Booster == null) return;
        var custom = PopupCustomParams.Create()
            .Add("source", m_openSource)
            .Add("item", ResourceNames.Of(Booster.ResourceType))
            .Add("owned", m_ownedAtOpen)
            .AddNullable("price", TryGetOffer(out _, out int price) ? price : null)
            .Add("ad_allowed", IsAdAllowed)
            .Add("ad_available", IsAdAvailable)
            .Add("cooldown_remaining_ms", IsAdAllowed ? AdCooldownRemainingMs : 0);
        m_openContext = new PopupContext(PopupName, "manual", LevelController.SessionId, custom);
        m_openRealtime = Time.SinceStart;
        TalvenAnalytics.SendEvent(new PopupOpenAnalyticsEvent(m_openContext));
    });

    void SendPopupClose() => Report(() =>
    {
        if (m_openContext is not { } context) return;
        m_openContext = null;
        // Opened at 10.0 s and closed at 12.5 s gives 2500 ms; a negative difference becomes 0.
        long openMs = Math.Max(0, (long)Math.Round((Time.SinceStart - m_openRealtime) * 1000));
        // Without a method from ExitPopup, a shop that is on screen is taken as the reason for
        // closing.
        string method = m_closeMethod ?? (IsShopOpen ? "shop" : "hidden");
        TalvenAnalytics.SendEvent(new PopupCloseAnalyticsEvent(context, method, m_shopOpened, openMs));
    });
}
