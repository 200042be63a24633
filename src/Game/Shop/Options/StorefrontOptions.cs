using DorvoBrumo.Backend;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Options;

/// <summary>The offers that the server has sent.</summary>
sealed class StorefrontOptions : DebugOptions
{
    const string StorefrontCategory = "Storefront";

    [Option(StorefrontCategory)]
    public string Storefront => HeldStorefront is not { HasShop: true } shop ? "none — manifest shop (not fetched)"
        : string.IsNullOrEmpty(shop.StorefrontKey) ? "none — all enabled offers" : shop.StorefrontKey;

    [Option(StorefrontCategory)] public string Shop_Version => HeldStorefront?.ShopVersion ?? "—";

    [Option(StorefrontCategory)]
    public string Offers => $"{HeldStorefront?.Offers.Count ?? 0} total · {HeldStorefront?.Visible.Count ?? 0} visible";

    [Option(StorefrontCategory)]
    public string Fetched
    {
        get
        {
            var shop = HeldStorefront;
            string fetch = shop is { LastFetchUtc.Ticks: > 0 } ? StorefrontAge(shop.LastFetchUtc)
                : shop is { HasShop: true } ? "restored from disk cache — nothing fetched this session" : "never";
            return shop is { LastPushAppliedUtc.Ticks: > 0 }
                ? $"{fetch} · push applied {StorefrontAge(shop.LastPushAppliedUtc)}"
                : fetch;
        }
    }

    [Option(StorefrontCategory)]
    public string Refresh_After => HeldStorefront is not { RefreshAfterUtc.Ticks: > 0 } shop ? "—"
        : shop.RefreshAfterUtc - Time.UtcNow.UtcDateTime is { Ticks: > 0 } left ? "in " + StorefrontSpan(left) : "due";

    [Option(StorefrontCategory)]
    public string Backend => BackendService.Instance.IsConnected ? "connected" : "disconnected";

    static BackendShop? HeldStorefront => BackendService.Instance.Shop;

    static IEnumerable<string> StorefrontOfferLines => (HeldStorefront?.Offers ?? []).Select(StorefrontOfferLine);

    [Option(StorefrontCategory)]
    public void Refresh_Storefront()
    {
        if (HeldStorefront == null || !BackendService.Instance.IsConnected)
        {
            string lack = HeldStorefront == null ? " · no shop service" : "";
            Log.Message($"[Storefront] Refresh skipped: {Backend}{lack}.");
            return;
        }

        BackendService.Instance.RefreshShop();
        Log.Message("[Storefront] Forced shop refresh requested.");
    }

    [Option(StorefrontCategory)]
    public void Log_Storefront_Offers()
    {
        foreach (string line in StorefrontOfferLines.Prepend($"{Storefront} · version={Shop_Version}"))
            Log.Message("[Storefront] " + line);
    }

    [Option(StorefrontCategory)]
    public void Copy_Storefront_Info()
    {
        string[] lines =
        [
            "Storefront: " + Storefront, "Shop Version: " + Shop_Version, "Offers: " + Offers, "Fetched: " + Fetched,
            "Refresh After: " + Refresh_After, "Backend: " + Backend, .. StorefrontOfferLines, "",
        ];
        CopyToClipboard("storefront info", string.Join('\n', lines));
    }

    static string StorefrontAge(DateTime utc) => StorefrontSpan(Time.UtcNow.UtcDateTime - utc) + " ago";

    static string StorefrontSpan(TimeSpan span) => (long)Math.Max(0, span.TotalSeconds) switch
    {
        < 60 and var seconds => $"{seconds}s",
        < 3600 => $"{span.Minutes}m",
        _ => $"{(long)span.TotalHours}h {span.Minutes}m",
    };

    static string StorefrontOfferLine(ShopOfferDto offer) =>
        $"offer={offer.OfferId ?? "—"} tags=[{string.Join(',', offer.Tags ?? [])}] step={offer.CurrentStepIndex()} "
        + $"ProductId={offer.CurrentSku() ?? "—"} PriceUsdCents={(object?)offer.CurrentStep()?.PriceUsdCents ?? "—"} "
        + $"purchases={offer.Purchases}/{offer.MaxPurchases} expired={HeldStorefront!.IsExpired(offer)}";
}
