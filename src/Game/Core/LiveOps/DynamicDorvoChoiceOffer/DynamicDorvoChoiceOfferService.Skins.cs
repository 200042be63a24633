using Core.Texts;
using static Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferModel;
using SkinConfig = Core.LiveOps.DynamicDorvoChoiceOffer.DynamicDorvoChoiceOfferConfig;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>
/// Which skin is active, and whether it can be shown. The button polls this every frame, so it allocates nothing.
/// </summary>
public sealed partial class DynamicDorvoChoiceOfferService
{
    readonly List<ScheduleEntry> m_schedule = [];

    [Authored] public List<DynamicDorvoChoiceOfferVariant> Variants { get; private set; } = [];

    /// <summary>Empty if no skin is open to this player.</summary>
    public string ScheduledVariantId => ScheduledVariant(NowMs, ScheduleEntries()) ?? "";

    public string NextVariantId => DebugVariantOverride ?? ScheduledVariantId;

    /// <summary>The skin of the saved offer, else that of the next one. Its settings are the ones that apply.</summary>
    public string VariantId => HasEvent ? State.VariantId.Trim() : NextVariantId;

    public DynamicDorvoChoiceOfferVariant? CurrentVariant => FindVariant(VariantId);

    public bool IsCurrentSkinReady => IsSkinReady(VariantId);

    public DynamicDorvoChoiceOfferVariant? FindVariant(string? id)
    {
        foreach (var skin in Variants)
        {
            if (DynamicDorvoChoiceOfferVariant.IdsEqual(skin.Id, id)) return skin;
        }

        return null;
    }

    /// <summary>The skins that are open to this player, in their order. The list is reused by the next call.</summary>
    public List<ScheduleEntry> ScheduleEntries()
    {
        m_schedule.Clear();
        foreach (var skin in Variants)
        {
            if (skin.IsSelectable && SkinConfig.IsArmOn(skin.Id) && PlayerLevel >= SkinConfig.SkinUnlockLevel(skin.Id))
                m_schedule.Add(EntryOf(skin.TrimmedId));
        }

        return m_schedule;
    }

    public bool IsSkinReady(string? id) => PackOf(id) is { } key && LiveOpsAssetService.IsReady(key) && !DebugSimulateSkinsMissing;

    public bool CanStartSkin(string id) => SkinStartBlocker(id) == null;

    /// <summary>Why no offer can start in the skin; null if one can.</summary>
    public string? SkinStartBlocker(string id)
    {
        if (Variants.Count == 0) return "no variant list on the service asset";
        if (id.Length == 0) return "no enabled skin to schedule";
        string? reason = FindVariant(id) switch
        {
            null => "is not on the service's variant list",
            { Enabled: false } => "is disabled on the service asset",
            _ when !SkinConfig.IsArmOn(id) => $"is in the A/B 'off' arm ({SkinConfig.AbKey(id)})",
            _ when PlayerLevel < SkinConfig.SkinUnlockLevel(id) =>
                $"unlocks at level {SkinConfig.SkinUnlockLevel(id)} (player {PlayerLevel})",
            { HasButton: false } => "has no ButtonRef assigned",
            { HasCanvas: false } => "has no CanvasRef assigned",
            { HasResults: false } => "has no ResultsRef assigned",
            { OwnFeatureKey: null } => "has no FeatureKey — no pack to download",
            _ => IsSkinReady(id) ? null : "is not downloaded yet",
        };
        return reason != null ? $"skin '{id}' {reason}" : null;
    }

    /// <summary>For a tap on the button: tells the player if the skin's pack is missing.</summary>
    public bool CheckCurrentSkinReadyOrWarn()
    {
        if (PackOf(VariantId) is not { } key) Warn($"{SkinStartBlocker(VariantId)} — the popup cannot open.");
        else if (!DebugSimulateSkinsMissing) return LiveOpsAssetService.CheckReadyOrWarn(key);
        else if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get("_noInternetInfo"));
        return false;
    }

    static ScheduleEntry EntryOf(string id) => new(
        id, SkinConfig.WindowStartDay(id), SkinConfig.WindowStartHour(id), SkinConfig.WindowMs(id),
        SkinConfig.WindowLocalTime(id) ? LocalSchedule.OffsetMs(NowMs) : 0);

    string? PackOf(string? id) => FindVariant(id) is { Enabled: true } skin ? skin.OwnFeatureKey : null;

    /// <summary>Asking for a missing pack starts its download.</summary>
    void PrefetchSkin()
    {
        if (IsUnlocked && PackOf(NextVariantId) is { } key) LiveOpsAssetService.IsReady(key);
    }
}
