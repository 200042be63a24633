/*
 * Collects the faults of a step offer document as text in lists that the caller owns; no check
 * here throws or alters the document. Validate covers the top-level keys and passes the classic
 * ladder and each ad ladder to ValidateLadder, which checks step by step.
 * StepOfferSettings.Resolve runs it on the remote document and drops that document as soon as the
 * problems list holds an entry, while warnings change nothing at run time.
 */
namespace Core.LiveOps.StepOffer;

/// <summary>Checks of a document. One problem rejects all of it; warnings are advice for its author.</summary>
public sealed partial class StepOfferSettings
{
    /// <summary>
    /// A missing key is legal and gets its value from a lower layer. The numeric checks rely on
    /// lifted comparisons for this: null &lt; 1 is false, so just the values that are present can
    /// fail.
    /// </summary>
    public static void Validate(StepOfferBundleDto? doc, List<string> problems, List<string>? warnings,
        Predicate<string>? isKnownProduct)
    {
        if (doc == null) return;
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc is { Steps: not null, ContentVersion: null })
            warnings?.Add(
                "step_offer_steps without step_offer_content_version — the ladder would report the build's version in analytics");
        if (doc is { Steps: null, ContentVersion: not null })
            warnings?.Add("step_offer_content_version without step_offer_steps — the version would name the build's ladder");
        // No more than a warning, because the settings constructor raises the level to 1 by
        // itself.
        if (doc.UnlockLevel < 1) warnings?.Add($"unlock level {doc.UnlockLevel} — runs as 1");
        CheckRange(doc.StartDay, 0, 6, "start day", problems);
        CheckRange(doc.StartHour, 0, 23, "start hour", problems);
        CheckRange(doc.StartMinute, 0, 59, "start minute", problems);
        CheckRange(doc.EndDay, 0, 6, "end day", problems);
        CheckRange(doc.EndHour, 0, 23, "end hour", problems);
        CheckRange(doc.EndMinute, 0, 59, "end minute", problems);

        // The pattern matches a list that is present but empty. A null list passes, as it means
        // the document leaves the ladder to the layers below.
        if (doc.Steps is []) problems.Add("the classic ladder is empty — the offer would have nothing to sell");
        ValidateLadder(doc.Steps, "step", adOnly: false, problems, warnings, isKnownProduct);
        if (doc.AdLadders is [])
            problems.Add("the ad-ladder list is empty — no step_offer_ad_ladder_version could select a ladder");
        // Labels count ad ladders from 1, as the remote switch does, while the list counts from 0:
        // entry 0 is version 1.
        foreach (var (index, ladder) in (doc.AdLadders ?? []).Index())
        {
            string label = $"ad ladder {index + 1} (step_offer_ad_ladder_version {index + 1})";
            if (ladder is null or []) problems.Add($"{label} is empty");
            ValidateLadder(ladder, $"{label} step", adOnly: true, problems, warnings, isKnownProduct);
        }
    }

    public static void ValidateLadder(
        List<StepOfferStepDto?>? steps, string labelPrefix, bool adOnly, List<string> problems, List<string>? warnings,
        Predicate<string>? isKnownProduct)
    {
        // Filled anew for each ladder, so two ladders may sell the same product but two steps of
        // one ladder may not.
        Dictionary<string, int> firstSellers = [];
        foreach (var (index, step) in (steps ?? []).Index())
        {
            string label = $"{labelPrefix} {index}";
            if (step is not { IsKnownKind: true })
            {
                problems.Add(
                    step == null ? $"{label} is null" : $"{label} is kind {(int)step.Kind}, which this build doesn't define");
                // The checks below read the step and depend on its kind, so they can't run for
                // this one.
                continue;
            }

            if (adOnly && step.Kind != StepOfferRewardKind.Ad)
                problems.Add($"{label} is {step.Kind} — the daily ad ladder is Ad steps only");
            bool isBought = step.Kind == StepOfferRewardKind.IAP;
            // Runs in an ad ladder too, so a bought step there can report both its kind and its
            // product.
            if (isBought) CheckProduct(step.ProductId, index, label);
            else if (!string.IsNullOrEmpty(step.ProductId))
                warnings?.Add($"{label} is {step.Kind} but names product '{step.ProductId}' — ignored");
            if (!isBought && step.Rewards is null or []) warnings?.Add($"{label} grants nothing");
            LiveOpsRewardDtos.Validate(step.Rewards, label, problems, allowEmpty: !isBought);
        }

        void CheckProduct(string? product, int index, string label)
        {
            if (string.IsNullOrEmpty(product))
            {
                problems.Add($"{label} is an IAP step with no product — it could never be bought");
                return;
            }

            // Without a predicate the result is null, which is not equal to false, so the
            // catalogue check is skipped.
            if (isKnownProduct?.Invoke(product) == false)
                problems.Add(
                    $"{label} sells '{product}', which this build's ShopManifest doesn't register as a Step Offer product");
            // TryAdd keeps the first index. If steps 1, 4 and 6 sell one product, the reports pair
            // 1 with 4 and 1 with 6.
            if (firstSellers.TryAdd(product, index)) return;
            problems.Add($"{labelPrefix}s {firstSellers[product]} and {index} both sell '{product}' — a purchase "
                + "resolves to the first, so the later step could never grant");
        }
    }

    public static void CheckRange(int? value, int min, int max, string label, List<string> problems)
    {
        // Both bounds are allowed, and a null value passes because both comparisons are false.
        if (value < min || value > max) problems.Add($"{label} {value} — must be {min}..{max}");
    }
}
