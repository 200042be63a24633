using Core.Analytics.Offers;
using Core.Economy;
using Core.Gameplay;
using Core.Gameplay.UI;
using Core.LiveOps;
using DorvoBrumo.IAP;
using DorvoBrumo.Retention;
using Engine.Content;
using Engine.Loop;

namespace Core.Shop;

/// <summary>
/// The level-end offers: small bundles that also continue a level which is about to be lost. Decides which offers a player sees.
/// </summary>
public static class Egos
{
    public const string ConfigKey = "ego_config";
    const string BuiltinFile = "features/level-end-offers/offers.json";

    /// <summary>Stands for the application's id in the built-in products' ids.</summary>
    const string AppIdPlaceholder = "{app}";

    static readonly LiveOpsDocument<EgoConfigDto> s_document = new(ConfigKey, "[EGO]") { SkipsBadValues = true };
    static readonly HashSet<string> s_registered = [];
    static EgoConfigDto? s_builtin;
    static bool s_listening;

    /// <summary>The remote document has changed.</summary>
    public static event Action? Changed;

    /// <summary>For the debug panel.</summary>
    public static bool? ForceEnabled { get; set; }

    /// <summary>For the debug panel: offers that can be bought once are shown again.</summary>
    public static bool IgnorePurchased { get; set; }

    public static bool Enabled => ForceEnabled ?? (Remote ?? Builtin).Enabled;

    /// <summary>The player's variant of the experiment; null without a remote document.</summary>
    public static string? Variant => (ForceEnabled ?? Remote?.Enabled) switch { true => "b", false => "a", null => null };

    public static EgoConfigDto Builtin =>
        s_builtin ??= LenientJson.Read<EgoConfigDto>(ContentFiles.ReadText(BuiltinFile).Replace(AppIdPlaceholder, App.Identifier))!;

    public static EgoConfigDto? Remote => s_document.Doc;

    public static EgoConfigDto Document => Remote is { HasValidOffer: true } remote ? remote : Builtin;

    public static int InstallDays => RetentionAnalyticsService.Instance.InstallDays;

    public static bool IsPayer => Store.History.HasEverPurchased;

    public static int CurrentLevel => LevelController.Instance != null ? LevelController.Instance.Level : 0;

    static IAPService Store => IAPService.Instance;

    public static void ListenFromLaunch()
    {
        if (s_listening) return;
        s_listening = true;
        Config.AddListener<string>(ConfigKey, OnConfigChanged, invokeImmediately: false);
    }

    public static void GetEligible(List<EgoDto> into) => GetEligible(into, InstallDays, IsPayer);

    public static void GetEligible(List<EgoDto> into, int installDays, bool payer)
    {
        into.Clear();
        RegisterNewProducts(Store, fetch: true);
        into.AddRange(Document.Offers.Where(offer =>
            offer.IsValid && !(offer.OneTime && IsPurchased(offer.Sku))
            && offer.Suits(CurrentLevel, installDays, payer) && IsSellable(offer.Sku)));
    }

    public static bool IsPurchased(string? sku) => !IgnorePurchased && WasBought(sku);

    /// <summary>Ignores <see cref="IgnorePurchased"/>.</summary>
    public static bool WasBought(string? sku) =>
        !string.IsNullOrEmpty(sku)
        && (Store.History.HasPurchased(sku) || ShopPurchaseFlags.IsPurchased(FlagOf(sku)));

    /// <summary>Product ids have dots, which the keys of the cloud save must not.</summary>
    static string FlagOf(string sku) => "ego:" + sku.Replace('.', '_');

    /// <summary>Until the store has answered, every product counts as sellable.</summary>
    static bool IsSellable(string sku)
    {
        if (!Store.IsInitialized || Store.IsProductAvailable(sku)) return true;
        Log.Warning($"[EGO] '{sku}' is not sellable by the store — not shown.");
        return false;
    }

    static void OnConfigChanged(string? oldText, string? newText)
    {
        RegisterNewProducts(Store, fetch: true);
        Listeners.Notify(Changed);
    }

    /// <summary>Called while the purchase service is being created.</summary>
    /// <returns>The ids of the offers' products.</returns>
    public static HashSet<string> RegisterProducts(IAPService iap)
    {
        s_registered.Clear();
        return RegisterNewProducts(iap, fetch: false);
    }

    /// <summary>Pays what the page has shown. Without that page, the menu or the "Thank you" shows what has arrived.</summary>
    public static void Grant(PurchaseDelivery delivery)
    {
        string sku = delivery.ProductId ?? "";
        ShopPurchaseFlags.MarkPurchased(FlagOf(sku));
        if (EconomyService.Instance.WasPaid(delivery.GrantId)) return;
        var rewards = LevelEndOfferMoves.TakeGoods(delivery.Goods, out int moves, out bool isPageWaiting);

        var transaction = ShopProductRegistrar.TransactionFor(sku, delivery);
        if (OfferPurchaseLedger.TryGetByGuid(delivery.PurchaseGuid, out var purchase))
        {
            if (!string.IsNullOrEmpty(purchase.GameGuid)) transaction.WithGameGuid(purchase.GameGuid);
            OfferPurchaseLedger.SetGrantedItems(delivery.PurchaseGuid, OfferItems.FromRewards(rewards));
        }

        using (isPageWaiting ? null : TimedRewards.DeferActivation()) EconomyService.Instance.Grant(rewards, transaction);
        if (!isPageWaiting)
        {
            PaidUnseen.Add(rewards);
            if (moves > 0) MainThread.Post(() => AddMovesPopup.ContinueWith(moves));
        }

        if (!delivery.IsRestore) RetentionAnalyticsService.SendMarkerOnce(RetentionAnalyticsService.MarkerLevelEndOffer);
        Log.Message($"[EGO] Granted '{sku}' ({delivery.Origin}): {rewards.Count} reward(s), moves={moves}.");
    }

    static HashSet<string> RegisterNewProducts(IAPService iap, bool fetch)
    {
        HashSet<string> all = [];
        List<string> added = [];
        foreach (var offer in Document.Offers.Where(static offer => offer.IsValid))
        {
            all.Add(offer.Sku);
            if (!s_registered.Add(offer.Sku)) continue;
            string title = offer.Title.Length > 0 ? offer.Title : offer.Sku;
            iap.RegisterProduct(offer.Sku, consumable: true, Grant, title, (float)offer.PriceUsd, offer.RecordRewards());
            added.Add(offer.Sku);
        }

        if (fetch && added.Count > 0) iap.EnsureProducts(added);
        return all;
    }
}
