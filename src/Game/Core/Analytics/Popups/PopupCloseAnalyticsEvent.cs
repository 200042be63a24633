namespace Core.Analytics.Popups;

public sealed class PopupCloseAnalyticsEvent : PopupAnalyticsEvent
{
    /// <param name="ctx">The one that it was opened with.</param>
    /// <param name="closeMethod">How it was closed.</param>
    /// <param name="shopOpened">The player went on to the shop.</param>
    /// <param name="openMs">How long it was open.</param>
    public PopupCloseAnalyticsEvent(PopupContext ctx, string? closeMethod, bool shopOpened, long openMs) : base(ctx)
    {
        AddParameter(new("close_method", closeMethod ?? "hidden"));
        AddParameter(new("shop_opened", shopOpened));
        AddParameter(new("open_ms", openMs));
    }

    public override string event_name => "popup_close";
}
