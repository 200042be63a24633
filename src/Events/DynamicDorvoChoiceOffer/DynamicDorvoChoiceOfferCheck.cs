using Core.LiveOps.ChoiceOffers;
using SkinConfig = Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferConfig;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>Checks the skins of the themed choice, their settings and their sale windows.</summary>
sealed class DynamicDorvoChoiceOfferCheck(DynamicDorvoChoiceOfferService offer)
{
    public void Run()
    {
        var check = new ChoiceOfferGoodsCheck(offer.Kind);
        if (!SkinConfig.HasSource) check.WarnOfNoSource(SkinConfig.Bundle.Key);
        var ids = SkinConfig.ConfiguredVariantIds();
        foreach (var skin in offer.Variants.Where(skin =>
            skin.IsSelectable && !ids.Contains(skin.TrimmedId, StringComparer.OrdinalIgnoreCase)))
        {
            Warn($"skin '{skin.TrimmedId}' has no block in the document or the tuning asset — "
                + "it runs on the code defaults and sells the baked placeholder packages.");
            ids.Add(skin.TrimmedId);
        }

        foreach (string id in ids) ValidateBlock(id, check);
        check.WarnOfUnsoldRows("package or Buy All of any skin");
        if (offer.Variants.Count == 0) return;
        ValidateVariants();
        ValidateSchedule();
    }

    void ValidateBlock(string id, ChoiceOfferGoodsCheck check)
    {
        if (offer.Variants.Count > 0 && offer.FindVariant(id) == null)
        {
            Warn($"the document / asset carries a block for skin '{id}', which is not on the service's variant list — "
                + "that set can never be sold.");
        }

        check.Check($"skin '{id}' ", SkinConfig.GetGoods(id));
        if (SkinConfig.DurationMs(id) > SkinConfig.WindowMs(id))
        {
            Warn($"skin '{id}': the offer ({SkinConfig.DurationMinutes(id)} min) is longer than its sale window "
                + $"({SkinConfig.WindowHours(id)} h) — it can never start.");
        }
    }

    void ValidateVariants()
    {
        const string Unassigned = "is unassigned or not addressable — no offer can start in this skin";
        HashSet<string> ids = new(StringComparer.OrdinalIgnoreCase);
        foreach (var (index, skin) in offer.Variants.Index())
        {
            string id = skin.TrimmedId, label = $"variant [{index}] '{id}'";
            if (id.Length == 0) Warn($"variant [{index}] has no Id — it can never be chosen.");
            else if (!ids.Add(id)) Warn($"variant [{index}]: the id '{id}' is used twice — the first entry wins.");
            if (!skin.HasButton) Warn($"{label}: ButtonRef {Unassigned} ({DynamicDorvoChoiceOfferService.NoFallback}).");
            if (!skin.HasCanvas) Warn($"{label}: CanvasRef {Unassigned} ({DynamicDorvoChoiceOfferService.NoFallback}).");
            if (!skin.HasResults) Warn($"{label}: ResultsRef {Unassigned} (its reward reveal would have no popup).");
            if (!skin.Enabled) LogInfo($"{label} is wired but disabled — no offer starts while it is the configured skin.");
            if (skin.OwnFeatureKey is not { } key)
            {
                Warn($"{label}: no FeatureKey — there is no offer-wide pack, so the skin has nothing to download and can "
                    + "never show.");
            }
            else if (!LiveOpsAssetService.Instance.HasPack(key))
            {
                Warn($"{label}: FeatureKey '{key}' has no row on LiveOpsAssetService's asset packs — "
                    + "its bundle can never download, so the skin can never show.");
            }
        }
    }

    void ValidateSchedule()
    {
        var entries = offer.ScheduleEntries().ToArray();
        if (entries.Length == 0)
            LogInfo("no skin is enabled, in an A/B 'on' arm and unlocked on this install — no offer can start.");
        foreach (var skin in offer.Variants.Where(static skin => skin.IsSelectable && !SkinConfig.IsArmOn(skin.Id)))
        {
            LogInfo($"skin '{skin.TrimmedId}' is in this install's A/B 'off' arm ({SkinConfig.AbKey(skin.Id)}) — "
                + "not scheduled here.");
        }

        foreach (var (index, first) in entries.Index())
        {
            foreach (var second in entries.Skip(index + 1))
            {
                if (first.UtcOffsetMs != second.UtcOffsetMs || !DynamicDorvoChoiceOfferModel.WindowsOverlap(first, second))
                    continue;
                Warn($"the sale windows of skins '{first.Id}' and '{second.Id}' overlap — "
                    + $"'{first.Id}' wins the overlapping hours; give every skin its own slot.");
            }
        }
    }

    void LogInfo(string message) => Log.Message($"{offer.Kind.LogTag} {message}");

    void Warn(string message) => Log.Warning($"{offer.Kind.LogTag} {message}");
}
