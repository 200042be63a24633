namespace Core.LiveOps.DailyTask;

/// <summary>Base of what changes with the week's theme.</summary>
public abstract class DailyTaskThemed : Component
{
    public override void OnEnable()
    {
        DailyTaskService.Instance.Changed += Refresh;
        Refresh();
    }

    public override void OnDisable() => DailyTaskService.Instance.Changed -= Refresh;

    public void Refresh() => Apply(DailyTaskService.Instance.CurrentTheme);

    protected abstract void Apply(DailyTaskTheme theme);
}
