/*
 * Builds popup_open from just the fields of the base class.
 */
namespace Core.Analytics.Popups;

public sealed class PopupOpenAnalyticsEvent(PopupContext ctx) : PopupAnalyticsEvent(ctx)
{
    public override string event_name => "popup_open";
}
