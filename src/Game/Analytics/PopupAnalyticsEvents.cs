namespace Core.Analytics.Popups;

/// <summary>One showing of a popup, from its opening to its close.</summary>
public sealed class PopupContext(string? name, string? openMethod, string? gameGuid, PopupCustomParams? custom)
{
    public string? Name { get; } = name;

    /// <summary>Correlates the analytics events of this showing.</summary>
    public string Id { get; } = Guid.NewGuid().ToString();

    public string? OpenMethod { get; } = openMethod;

    /// <summary>The attempt at a level that it belongs to.</summary>
    public string? GameGuid { get; } = gameGuid;

    public PopupCustomParams? Custom { get; } = custom;
}

/// <inheritdoc/>
public sealed class PopupCustomParams : EventParameterBag<PopupCustomParams>;

/// <summary>Base of the analytics events about popups.</summary>
public abstract class PopupAnalyticsEvent : AnalyticsEvent
{
    protected PopupAnalyticsEvent(PopupContext ctx)
    {
        AddParameter(new("popup_name", ctx.Name ?? ""));
        AddParameter(new("popup_id", ctx.Id));
        AddParameter(new("open_method", ctx.OpenMethod ?? "manual"));
        AddParameter(EventParameter.NullableString("game_guid", ctx.GameGuid));
        PopupCustomParams.Write(this, CustomParametersObject, ctx.Custom);
    }

    public override bool SendToThirdParty => false;
}

public sealed class PopupOpenAnalyticsEvent(PopupContext ctx) : PopupAnalyticsEvent(ctx)
{
    public override string event_name => "popup_open";
}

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
