/*
 * Calls Apply with the current theme on enabling and on each Changed event of the service, and
 * with Week1 while no service exists. Overrides of OnEnable or OnDisable must call the base to
 * keep the subscription paired.
 */
namespace Core.LiveOps.DailyTask;

/// <summary>Base of what changes with the week's theme.</summary>
public abstract class DailyTaskThemed : Component
{
    public override void OnEnable()
    {
        if (DailyTaskService.HasInstance) DailyTaskService.Instance.Changed += Refresh;
        Refresh();
    }

    public override void OnDisable()
    {
        if (DailyTaskService.HasInstance) DailyTaskService.Instance.Changed -= Refresh;
    }

    public void Refresh() => Apply(DailyTaskService.HasInstance ? DailyTaskService.Instance.CurrentTheme : DailyTaskTheme.Week1);

    protected abstract void Apply(DailyTaskTheme theme);
}
