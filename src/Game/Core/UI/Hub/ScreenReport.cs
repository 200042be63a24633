namespace Core.UI;

/// <summary>Tells analytics when its screen is shown and hidden, by the name of the screen's template.</summary>
sealed class ScreenReport : Component
{
    public override void OnEnable()
    {
        if (UIAnalyticsService.HasInstance) UIAnalyticsService.Instance.ReportShown(Owner.Name);
    }

    public override void OnDisable()
    {
        if (UIAnalyticsService.HasInstance) UIAnalyticsService.Instance.ReportHidden(Owner.Name);
    }
}
