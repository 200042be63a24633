/*
 * Writes the fields that popup events share, all from one PopupContext, before a derived
 * constructor adds its own.
 */
namespace Core.Analytics.Popups;

/// <summary>Base of the analytics events about popups.</summary>
public abstract class PopupAnalyticsEvent : AnalyticsEvent
{
    protected PopupAnalyticsEvent(PopupContext ctx)
    {
        AddParameter(new("popup_name", ctx.Name ?? ""));
        // Fixed when the context is created, so open and close events match only if both get the
        // same context object.
        AddParameter(new("popup_id", ctx.Id));
        AddParameter(new("open_method", ctx.OpenMethod ?? "manual"));
        AddParameter(EventParameter.NullableString("game_guid", ctx.GameGuid));
        PopupCustomParams.Write(this, CustomParametersObject, ctx.Custom);
    }

    public override bool SendToThirdParty => false;
}
