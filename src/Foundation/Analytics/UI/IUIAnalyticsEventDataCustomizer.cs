namespace Foundation;

/// <summary>Lets a feature add data to the events for opening and closing its screens, or replace those events.</summary>
public interface IUIAnalyticsEventDataCustomizer
{
    void Customize(ref UIShowAnalyticsEvent evt);

    void Customize(ref UIHideAnalyticsEvent evt);
}
