using Core.Shop;

namespace Core.Gameplay;

/// <summary>The player opened the shop.</summary>
public sealed class ShopOpenAnalyticsEvent : AnalyticsEvent
{
    public ShopOpenAnalyticsEvent(ShopOpenSource source, string? shopStorefront)
    {
        AddParameter(new("source", source.ToString()));
        AddParameter(new("trigger", GetTrigger(source)));
        AddParameter(new("shop_storefront", shopStorefront ?? ""));
    }

    public override string event_name => "shop_open";

    public override bool SendToThirdParty => false;

    public static string GetTrigger(ShopOpenSource source) => source switch
    {
        ShopOpenSource.MainMenu => "home",
        ShopOpenSource.AddLivesPopup => "lives",
        ShopOpenSource.AddMovesPopup => "add_moves",
        _ => source.ToString(),
    };

    /// <summary>The offers that the shop will show.</summary>
    public static string CurrentStorefront() => ShopController.StorefrontToRender();
}
