namespace Core.Analytics.Offers;

/// <summary>Base of the analytics events for an offer's lifecycle.</summary>
public abstract class OfferAnalyticsEvent : AnalyticsEvent
{
    protected OfferAnalyticsEvent(OfferContext ctx, OfferCustomParams? custom)
    {
        AddParameter(new("offer_type", ctx.Type ?? ""));
        AddParameter(EventParameter.NullableString("offer_instance_id", ctx.InstanceId));
        AddParameter(EventParameter.NullableString("offer_id", ctx.OfferId));
        AddIfPresent("game_guid", ctx.GameGuid);
        OfferCustomParams.Write(this, CustomParametersObject, custom);
    }

    public override bool SendToThirdParty => false;

    public override void PrepareForMetaWrite()
    {
        base.PrepareForMetaWrite();
        AddParameter(new("game_guid", "meta"));
        AddNestedParameter(CustomParametersObject, new("sample_key", 1));
    }

    protected void AddIfPresent(string key, string? value)
    {
        if (value != null) AddParameter(new(key, value));
    }

    protected void AddItems(string prefix, OfferItems items)
    {
        AddParameter(EventParameter.NullableString(prefix + "_item", items.PrimaryItem));
        AddParameter(EventParameter.NullableInt(prefix + "_amount", items.PrimaryAmount));
        AddParameter(EventParameter.NullableString(prefix + "_items_json", items.ItemsJson));
    }
}
