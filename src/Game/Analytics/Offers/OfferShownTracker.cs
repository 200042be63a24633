namespace Core.Analytics.Offers;

/// <summary>Reports one impression per offer and placement, however often the offer is redrawn.</summary>
public static class OfferShownTracker
{
    static readonly HashSet<(string? Type, string? InstanceId, string? Placement)> s_shown = [];

    public static void Report(
        bool visible, OfferContext ctx, string? placement, string? trigger, int? slotIndex, int optionsCount,
        OfferCustomParams? custom = null)
    {
        var key = (ctx.Type, ctx.InstanceId, placement);
        if (!visible) s_shown.Remove(key);
        else if (s_shown.Add(key)) OfferAnalytics.SendShown(ctx, placement, trigger, slotIndex, optionsCount, custom);
    }

    public static void Hide(string? offerType, string? placement) =>
        s_shown.RemoveWhere(key => key.Type == offerType && key.Placement == placement);

    /// <summary>The placement was closed: its offers are reported again when next shown.</summary>
    public static void ResetPlacement(string? placement) => s_shown.RemoveWhere(key => key.Placement == placement);
}
