namespace Engine.Device;

/// <summary>
/// Notifications for desktops, which can't show any for a closed program: keeps the schedule in memory, so that queries work, and
/// shows nothing.
/// </summary>
public class SilentNotifications : INotifications
{
    readonly Dictionary<int, LocalNotification> m_scheduled = [];

    public bool IsPermitted => true;

    public IReadOnlyCollection<LocalNotification> Scheduled => m_scheduled.Values;

    public LocalNotification? OpenedBy { get; set; }

    public void DeclareGroups(IReadOnlyList<NotificationGroup> groups) { }

    public void RequestPermission(Action<PermissionAnswer> onAnswered) => onAnswered(PermissionAnswer.Granted);

    public virtual void Schedule(LocalNotification notification) => m_scheduled[notification.Id] = notification;

    public virtual void Cancel(int id) => m_scheduled.Remove(id);

    public virtual void CancelAll() => m_scheduled.Clear();
}
