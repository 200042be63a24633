namespace Core.LiveOps.StepOffer;

/// <summary>For authors of ladders: warns of every step that can't be bought, or would be paid twice.</summary>
static class StepOfferProductCheck
{
    const string LogTag = StepOfferService.LogTag;

    public static void Run(List<StepOfferLadderConfig> ladders, List<StepOfferLadderConfig> adLadders)
    {
        var settings = StepOfferConfig.Settings;
        foreach (var (version, ladder) in ladders.Index())
            CheckLadder($"ladder v{version}", ladder.Steps.ConvertAll(StepOfferStepSnapshot.From));
        if (settings.Source == LiveOpsConfigSource.Remote)
            CheckLadder($"remote ladder (content version {settings.ContentVersion})", settings.Steps);
        if (settings.Source == LiveOpsConfigSource.Defaults) CheckLadder("built-in ladder", settings.Steps);
        if (StepOfferConfig.AdVariantEnabled && settings.AdLaddersSource == LiveOpsConfigSource.Defaults)
        {
            Log.Warning(
                $"{LogTag} The daily rewarded-ad variant is enabled but no ad ladder is wired and no document carries one — "
                + "the built-in ad ladders run.");
        }

        foreach (var (version, ladder) in adLadders.Index())
        {
            if (ladder.Steps.Count == 0) Log.Warning($"{LogTag} ad ladder v{version} is unassigned or empty.");
            foreach (var (index, step) in ladder.Steps.Index().Where(static each => each.Item.Kind != StepOfferRewardKind.Ad))
            {
                Log.Warning(
                    $"{LogTag} ad ladder v{version} step {index} is {step.Kind}. The daily rewarded-ad ladder is Ad steps only "
                    + "(no free steps, every reward behind a rewarded ad).");
            }
        }
    }

    static void CheckLadder(string label, IReadOnlyList<StepOfferStepSnapshot> steps)
    {
        Dictionary<string, int> firstSellers = [];
        foreach (var (index, step) in steps.Index().Where(static each => each.Item.Kind == StepOfferRewardKind.IAP))
        {
            if (step.ProductId is not { Length: > 0 } product)
            {
                Log.Warning($"{LogTag} {label} step {index} is an IAP step with no ProductId — it can never be purchased.");
                continue;
            }

            if (!firstSellers.TryAdd(product, index))
            {
                Log.Warning(
                    $"{LogTag} {label} steps {firstSellers[product]} and {index} both sell '{product}'. A purchase can only "
                    + "resolve to the first one, so the later step will never grant.");
            }

            CheckRow($"{label} step {index}", product);
        }
    }

    static void CheckRow(string stepLabel, string product)
    {
        if (StepOfferConfig.FindStepManifestEntry(product) is not { } row)
        {
            Log.Warning($"{LogTag} {stepLabel}'s product '{product}' has no IsStepOffer entry in "
                + "the shop manifest. It won't be registered with IAPService, so Buy() will fail immediately.");
            return;
        }

        if (row.Rewards.Count > 0)
        {
            Log.Warning(
                $"{LogTag} manifest entry '{product}' has {row.Rewards.Count} reward(s). Step Offer entries must have an EMPTY "
                + "reward list — the step's own rewards are granted by StepOfferService, so these would be paid out a "
                + "second time.");
        }

        if (!row.Consumable)
        {
            Log.Warning($"{LogTag} manifest entry '{product}' is non-consumable. "
                + "Step SKUs are sold again every offer cycle, so they must be Consumable.");
        }
    }
}
