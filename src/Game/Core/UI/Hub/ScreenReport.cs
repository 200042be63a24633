namespace Core.UI;

/// <summary>Tells analytics when its screen is shown and hidden, by the name of the screen's template.</summary>
sealed class ScreenReport : Component
{
    public override void OnEnable() => UIAnalyticsService.Instance.ReportShown(Owner.Name);

    public override void OnDisable() => UIAnalyticsService.Instance.ReportHidden(Owner.Name);
}
