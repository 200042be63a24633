namespace Core.UI;

/// <summary>The player swiped to another page of the menu.</summary>
public sealed class ScreenSwipedAnalyticsEvent : AnalyticsEvent
{
    public ScreenSwipedAnalyticsEvent(MenuPage from, MenuPage to)
    {
        AddParameter(new("direction", to > from ? "left" : "right"));
        AddParameter(new("from_page", from.ToString().ToLowerInvariant()));
        AddParameter(new("to_page", to.ToString().ToLowerInvariant()));
    }

    public override string event_name => "screen_swiped";
}
