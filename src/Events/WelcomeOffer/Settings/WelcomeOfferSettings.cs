using Core.Shop;
using Core.Shop.Data;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>What the welcome offer would start with.</summary>
public sealed class WelcomeOfferSettings : LiveOpsSettings
{
    WelcomeOfferSettings(WelcomeOfferBundleDto? remote, WelcomeOfferBundleDto? local)
    {
        ContentVersion = Math.Max(1, remote?.ContentVersion ?? local?.ContentVersion ?? 1);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? 33);
        AutoStart = remote?.AutoStart ?? local?.AutoStart ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        MinSession = Math.Max(1, remote?.MinSession ?? local?.MinSession ?? 3);
        DurationHours = Math.Max(1, remote?.DurationHours ?? local?.DurationHours ?? 48);
        ProductId = NonBlank(remote?.ProductId) ?? NonBlank(local?.ProductId) ?? "";
        Rewards = LiveOpsRewardDtos.ToShopRewards(remote?.Rewards ?? local?.Rewards);
        Source = remote?.Rewards != null ? LiveOpsConfigSource.Remote
            : Rewards.Count > 0 ? LiveOpsConfigSource.Asset
            : LiveOpsConfigSource.Defaults;
    }

    public int UnlockLevel { get; }
    public bool AutoStart { get; }
    public bool StartsAtAppOpen { get; }

    /// <summary>How often the player must have opened the game.</summary>
    public int MinSession { get; }

    public int DurationHours { get; }
    public string ProductId { get; }
    public IReadOnlyList<ShopReward> Rewards { get; }

    public static WelcomeOfferSettings Resolve(
        WelcomeOfferBundleDto? remote, WelcomeOfferBundleDto? local, Func<string, bool>? isKnownProduct)
    {
        var problems = new List<string>();
        if (remote != null) Validate(remote, problems, warnings: null, isKnownProduct);
        return new WelcomeOfferSettings(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    public static void Validate(
        WelcomeOfferBundleDto doc, List<string> problems, List<string>? warnings, Func<string, bool>? isKnownProduct)
    {
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.DurationHours < 1) problems.Add($"duration {doc.DurationHours} hours — must be at least 1");
        if (doc.UnlockLevel < 1) warnings?.Add($"unlock level {doc.UnlockLevel} — runs as 1");
        if (doc.MinSession < 1) warnings?.Add($"min session {doc.MinSession} — runs as 1");
        if (NonBlank(doc.ProductId) is not { } product)
        {
            if (doc.ProductId != null) problems.Add("the product is blank");
        }
        else if (isKnownProduct?.Invoke(product) == false)
            problems.Add(
                $"product '{doc.ProductId}' is not a Welcome Offer SKU in this build's shop manifest — the store can't sell it");

        if (doc.Rewards is []) problems.Add("the package is empty — the purchase would pay nothing");
        LiveOpsRewardDtos.Validate(doc.Rewards, "the package", problems, allowEmpty: true);
    }

    /// <summary>With the row's removal of ads.</summary>
    public static List<ShopReward> PackageOf(ShopManifestEntry entry) =>
        ShopProductRegistrar.RewardsOf(entry).ConvertAll(static reward =>
            new ShopReward { Type = reward.Type, Amount = reward.Amount });

    /// <summary>Pins a package to an offer that was saved without one.</summary>
    public static bool BackfillLegacyPackage(WelcomeOfferState state, WelcomeOfferBundleDto? legacyDocument)
    {
        if (!state.HasEvent || state.Rewards != null) return false;
        var settings = Resolve(null, legacyDocument, null);
        state.ProductId = settings.ProductId;
        state.Rewards = [.. settings.Rewards];
        state.ContentVersion = 1;
        return true;
    }

    public static string? NonBlank(string? value) => string.IsNullOrWhiteSpace(value) ? null : value.Trim();
}
