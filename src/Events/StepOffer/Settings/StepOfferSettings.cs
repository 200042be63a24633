using Core.Shop.Data;
using Engine.Loop;
using static Core.Shop.Data.GameResourceType;
using Ladder = System.Collections.Generic.IReadOnlyList<Core.LiveOps.StepOffer.StepOfferStepSnapshot>;
using Line = (Core.Shop.Data.GameResourceType Type, long Amount);

namespace Core.LiveOps.StepOffer;

/// <summary>The remote document over the authored ladders over the built-in values, key by key.</summary>
public sealed class StepOfferSettings : LiveOpsSettings
{
    StepOfferSettings(StepOfferBundleDto? remote, StepOfferBundleDto? local)
    {
        ContentVersion = Math.Max(0, remote?.ContentVersion ?? local?.ContentVersion ?? 2);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? 31);
        AutoStart = remote?.AutoStart ?? local?.AutoStart ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? false;
        AdIntroEnabled = remote?.AdIntroEnabled ?? local?.AdIntroEnabled ?? true;
        StartDay = (DayOfWeek)Math.Clamp(remote?.StartDay ?? local?.StartDay ?? (int)DayOfWeek.Monday, 0, 6);
        StartHour = Math.Clamp(remote?.StartHour ?? local?.StartHour ?? 8, 0, 23);
        StartMinute = Math.Clamp(remote?.StartMinute ?? local?.StartMinute ?? 0, 0, 59);
        EndDay = (DayOfWeek)Math.Clamp(remote?.EndDay ?? local?.EndDay ?? (int)DayOfWeek.Friday, 0, 6);
        EndHour = Math.Clamp(remote?.EndHour ?? local?.EndHour ?? 8, 0, 23);
        EndMinute = Math.Clamp(remote?.EndMinute ?? local?.EndMinute ?? 0, 0, 59);

        (Source, var steps) = Choose(remote?.Steps, local?.Steps);
        Steps = steps != null ? BuildLadder(steps) : DefaultClassicLadder();
        (AdLaddersSource, var adLadders) = Choose(remote?.AdLadders, local?.AdLadders);
        AdLadders = adLadders?.ConvertAll(BuildLadder) ?? DefaultAdLadders();
    }

    public int UnlockLevel { get; }

    public bool AutoStart { get; }

    public bool StartsAtAppOpen { get; }

    /// <summary>Whether a new ladder of videos opens by itself.</summary>
    public bool AdIntroEnabled { get; }

    public DayOfWeek StartDay { get; }

    public int StartHour { get; }

    public int StartMinute { get; }

    public DayOfWeek EndDay { get; }

    public int EndHour { get; }

    public int EndMinute { get; }

    /// <summary>The classic ladder.</summary>
    public Ladder Steps { get; }

    public IReadOnlyList<Ladder> AdLadders { get; }

    public LiveOpsConfigSource AdLaddersSource { get; }

    public static StepOfferSettings Resolve(
        StepOfferBundleDto? remote, StepOfferBundleDto? local, Predicate<string>? isKnownProduct)
    {
        List<string> problems = [];
        Validate(remote, problems, warnings: null, isKnownProduct);
        return new StepOfferSettings(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    /// <summary>Unlimited lives are counted in minutes.</summary>
    public static List<StepOfferStepSnapshot> DefaultClassicLadder() =>
    [
        Free((Coin, 50)), Free((InfiniteLives, 15)),
        Paid(1, (Coin, 600), (FairyDust, 1), (BigBall, 1)),
        Free((Piercing, 1)),
        Paid(2, (Coin, 1500), (Piercing, 1), (BigBall, 1)),
        Free((Coin, 400)), Free((InfiniteMoves, 1), (InfiniteLives, 60)), Free((FairyDust, 2)), Free((Barrage, 1)),
        Paid(3, (Coin, 3000), (BigBall, 2), (InfiniteMoves, 3)),
        Free((Coin, 600)), Free((Barrage, 1)), Free((FairyDust, 2)), Free((Piercing, 2)),
        Free((Coin, 1900), (FairyDust, 1), (InfiniteLives, 120)),
        Paid(4, (Coin, 5000), (BigBall, 2), (InfiniteMoves, 4)),
        Free((Coin, 2000)), Free((Barrage, 2)), Free((Piercing, 3)), Free((InfiniteMoves, 2)),
        Free((Coin, 4700), (FairyDust, 5), (BigBall, 2), (InfiniteLives, 180)),
        Paid(5, (Coin, 10000), (BigBall, 4), (InfiniteMoves, 6)),
        Free((Coin, 4000)), Free((Barrage, 4)), Free((Piercing, 6)), Free((InfiniteMoves, 6)),
        Free((Coin, 6700), (FairyDust, 9), (BigBall, 5), (InfiniteLives, 480)),
        Paid(6, (Coin, 18000), (BigBall, 8), (InfiniteMoves, 12)),
        Free((Coin, 8000)), Free((Barrage, 6)), Free((Piercing, 10)), Free((InfiniteMoves, 7)),
        Free((Coin, 10500), (FairyDust, 14), (BigBall, 6), (InfiniteLives, 1440)),
    ];

    /// <summary>One problem rejects the whole document; warnings are about values that are repaired or merely odd.</summary>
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
        if (doc.UnlockLevel < 1) warnings?.Add($"unlock level {doc.UnlockLevel} — runs as 1");
        CheckRange(doc.StartDay, 0, 6, "start day", problems);
        CheckRange(doc.StartHour, 0, 23, "start hour", problems);
        CheckRange(doc.StartMinute, 0, 59, "start minute", problems);
        CheckRange(doc.EndDay, 0, 6, "end day", problems);
        CheckRange(doc.EndHour, 0, 23, "end hour", problems);
        CheckRange(doc.EndMinute, 0, 59, "end minute", problems);

        if (doc.Steps is []) problems.Add("the classic ladder is empty — the offer would have nothing to sell");
        ValidateLadder(doc.Steps, "step", adOnly: false, problems, warnings, isKnownProduct);
        if (doc.AdLadders is [])
            problems.Add("the ad-ladder list is empty — no step_offer_ad_ladder_version could select a ladder");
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
        Dictionary<string, int> firstSellers = [];
        foreach (var (index, step) in (steps ?? []).Index())
        {
            string label = $"{labelPrefix} {index}";
            if (step is not { IsKnownKind: true })
            {
                problems.Add(
                    step == null ? $"{label} is null" : $"{label} is kind {(int)step.Kind}, which this build doesn't define");
                continue;
            }

            if (adOnly && step.Kind != StepOfferRewardKind.Ad)
                problems.Add($"{label} is {step.Kind} — the daily ad ladder is Ad steps only");
            bool isBought = step.Kind == StepOfferRewardKind.IAP;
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

            if (isKnownProduct?.Invoke(product) == false)
                problems.Add(
                    $"{label} sells '{product}', which this build's ShopManifest doesn't register as a Step Offer product");
            if (firstSellers.TryAdd(product, index)) return;
            problems.Add($"{labelPrefix}s {firstSellers[product]} and {index} both sell '{product}' — a purchase "
                + "resolves to the first, so the later step could never grant");
        }
    }

    public static void CheckRange(int? value, int min, int max, string label, List<string> problems)
    {
        if (value < min || value > max) problems.Add($"{label} {value} — must be {min}..{max}");
    }

    /// <summary>The ladder at the index, or the nearest lower one that has steps; empty if there is none.</summary>
    public Ladder GetAdLadder(int index, out bool fellBack)
    {
        int found = Math.Min(Math.Max(index, 0), AdLadders.Count - 1);
        while (found >= 0 && AdLadders[found].Count == 0) found--;
        fellBack = found < 0 || found != index;
        return found >= 0 ? AdLadders[found] : [];
    }

    static (LiveOpsConfigSource, List<T>?) Choose<T>(List<T>? remote, List<T>? local) =>
        remote != null ? (LiveOpsConfigSource.Remote, remote)
        : local is { Count: > 0 } ? (LiveOpsConfigSource.Asset, local)
        : (LiveOpsConfigSource.Defaults, null);

    static Ladder BuildLadder(List<StepOfferStepDto?>? steps) => steps?.ConvertAll(StepOfferStepSnapshot.From) ?? [];

    static List<IReadOnlyList<StepOfferStepSnapshot>> DefaultAdLadders() =>
    [
        Videos(
            (Coin, 50), (Coin, 75), (InfiniteLives, 15), (Coin, 150), (Barrage, 1), (Coin, 200), (Coin, 250), (InfiniteLives, 30),
            (Coin, 350), (BigBall, 1), (Coin, 400), (Coin, 450), (InfiniteLives, 60), (Coin, 550), (InfiniteMoves, 1)),
        Videos(
            (Coin, 30), (Coin, 50), (InfiniteLives, 15), (Coin, 100), (Barrage, 1), (Coin, 100), (Coin, 120), (InfiniteLives, 30),
            (Coin, 160), (BigBall, 1), (Coin, 180), (Coin, 200), (InfiniteLives, 60), (Coin, 240), (InfiniteMoves, 1)),
    ];

    static StepOfferStepSnapshot Free(params Line[] rewards) => Step(StepOfferRewardKind.Free, null, rewards);

    static StepOfferStepSnapshot Paid(int sku, params Line[] rewards) =>
        Step(StepOfferRewardKind.IAP, $"{App.Identifier}.videvererado{sku}", rewards);

    static List<StepOfferStepSnapshot> Videos(params Line[] rewards) =>
        [.. rewards.Select(static reward => Step(StepOfferRewardKind.Ad, null, [reward]))];

    static StepOfferStepSnapshot Step(StepOfferRewardKind kind, string? productId, Line[] rewards) => new()
    {
        Kind = kind,
        ProductId = productId,
        Rewards = [.. rewards.Select(static line => new ShopReward { Type = line.Type, Amount = line.Amount })],
    };
}
