namespace Foundation;

/// <summary>
/// Adds what a feature knows about its screens to the events of their coming and going, or puts others in their place.
/// </summary>
public interface IUIAnalyticsEventDataCustomizer
{
    void Customize(ref UIShowAnalyticsEvent evt);

    void Customize(ref UIHideAnalyticsEvent evt);
}
