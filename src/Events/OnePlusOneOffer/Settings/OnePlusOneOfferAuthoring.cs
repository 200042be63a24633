using Core.Shop;
using Core.Shop.Data;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>Finds the mistakes that would silently keep a sale day from selling.</summary>
static class OnePlusOneOfferAuthoring
{
    const string NeverSells = "that sale day never sells.";

    public static IEnumerable<string> FindProblems(OnePlusOneOfferPackConfig packs) => packs.Variants.Count == 0
        ? ["Pack config is missing or has no variants — no show will start."]
        : Enumerable.Range(0, OnePlusOneOfferConfig.SaleDayCount).SelectMany(day => CheckVariant(packs.GetVariant(day), day))
            .Concat(CheckCatalogue(packs)).Concat(CheckCalendar() is { } problem ? [problem] : []);

    static IEnumerable<string> CheckVariant(OnePlusOneOfferVariant? variant, int index)
    {
        string label = $"variant [{index}] ({OnePlusOneOfferConfig.GetDay(index)?.ToString() ?? "disabled day"})";
        if (variant is not { ProductId: { Length: > 0 } product })
        {
            yield return $"{label}: no {(variant == null ? "pack-config entry" : "ProductId")} — {NeverSells}";
            yield break;
        }

        if (variant.FreeRewards.Count == 0) yield return $"{label}: free package is empty — {NeverSells}";
        if (OnePlusOneOfferService.FindManifestEntry(product) is not { } row)
        {
            yield return $"{label}: no IsOnePlusOneOffer entry for '{product}' in the shop manifest. "
                + $"The SKU won't be registered with IAPService, so {NeverSells}";
            yield break;
        }

        foreach (string problem in CheckRow(row)) yield return $"manifest entry '{product}' {problem}";
    }

    static IEnumerable<string> CheckRow(ShopManifestEntry row)
    {
        if (OnePlusOneOfferService.BuildPaidPackage(row).Count == 0)
            yield return $"has no Rewards and removes no ads — the paid package is empty, so {NeverSells}";
        if (!row.Consumable)
        {
            yield return "is non-consumable. Keep it Consumable: the SKU is sold again every show, "
                + "and a non-consumable's owned-replay would re-grant the bundle on every launch.";
        }

        if (row is { RemovesAds: true, RemoveAdsMinutes: 0 })
            yield return "would remove ads PERMANENTLY (RemoveAdsMinutes 0) — a repeating offer should grant a timed window.";
        if (row.Rewards.Exists(static reward => reward.Type == GameResourceType.TimedNoAds))
        {
            yield return "lists a TimedNoAds reward. The ad-free window is RemovesAds + RemoveAdsMinutes "
                + "(the popup already shows a tile for it) — remove the reward or the tile appears twice.";
        }
    }

    static IEnumerable<string> CheckCatalogue(OnePlusOneOfferPackConfig packs)
    {
        if (packs.Variants.Count != OnePlusOneOfferConfig.SaleDayCount)
        {
            yield return $"Pack config has {packs.Variants.Count} variant(s); the calendar has "
                + $"{OnePlusOneOfferConfig.SaleDayCount} sale days. A day without a variant never sells; extra variants are ignored.";
        }

        foreach (var row in ShopProductRegistrar.RowsOf(ShopOfferKind.OnePlusOne)
            .Where(row => packs.FindReceiptVariant(row.ProductId) == null))
            yield return $"manifest entry '{row.ProductId}' is flagged IsOnePlusOneOffer but no pack-config variant sells it.";
        foreach (var legacy in packs.LegacyVariants.Where(
            static legacy => OnePlusOneOfferService.FindManifestEntry(legacy.ProductId) == null))
        {
            yield return $"legacy variant '{legacy.ProductId}' has no IsOnePlusOneOffer manifest entry — "
                + "its undelivered purchases are never redelivered.";
        }
    }

    static string? CheckCalendar()
    {
        var (first, second) = (OnePlusOneOfferConfig.GetDay(0), OnePlusOneOfferConfig.GetDay(1));
        var (window, show) = (OnePlusOneOfferConfig.WindowHours, OnePlusOneOfferConfig.DurationHours);
        if (first == second)
        {
            return first == null
                ? "both sale days are disabled — no show will ever start."
                : $"both sale days are {first} — the second variant never sells.";
        }

        if ((second - first + 7) % 7 is { } days && Math.Min(days, 7 - days) * 24 is var apart && apart < window)
            return $"sale windows of {window}h overlap ({first} / {second} are {apart}h apart) — the earlier window wins "
                + "while they do.";
        return show > window
            ? $"a show ({show}h) is longer than the sale window ({window}h); shows are clipped to the window's end."
            : null;
    }
}
