using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Core.LiveOps;
using Core.Shop;

namespace Core;

/// <summary>The reveal of what the shop has granted already.</summary>
public sealed partial class UIController
{
    public ResultsSlot ShopResults { get; } = Reveal("features/shop/ShopResults");

    public ResultsSlot NoAdsResults { get; } = Reveal("features/shop/NoAdsResults");

    public void ShowShopResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
        RevealAtHome(ShopResults, rewards, onClaim, onClosed);

    public void ShowNoAdsResults(IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed) =>
        RevealAtHome(NoAdsResults, rewards, onClaim, onClosed);

    static ResultsSlot Reveal(string template) => new(template) { ClosesWithAll = false, SettlesWithoutPopup = true };

    /// <summary>
    /// The counters that the rewards fly to are on the home page. A shop over a popup makes way for that popup.
    /// </summary>
    void RevealAtHome(ResultsSlot results, IReadOnlyList<Reward> rewards, Action? onClaim, Action? onClosed)
    {
        results.CloseAtOnce();
        if (ShopUI.IsShown && ShopUI.Get<ShopController>()!.OpenSource != ShopOpenSource.MainMenu) ShowShopUI(false);
        Service.EventManager.SendEvent(new HomeOpenRequestEvent());
        results.Show(rewards, onClaim, () =>
        {
            TimedRewards.ActivateAllBanked();
            onClosed?.Invoke();
        });
        results.HoldCoins();
    }
}
