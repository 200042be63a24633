namespace Engine.Device;

public interface INotifications
{
    bool IsPermitted { get; }

    /// <summary>Lets the system ask the player. The answer comes once, on the main thread.</summary>
    void RequestPermission(Action<PermissionAnswer> onAnswered);

    IReadOnlyCollection<LocalNotification> Scheduled { get; }

    /// <summary>The one that the player tapped to get here.</summary>
    LocalNotification? OpenedBy { get; }

    void DeclareGroups(IReadOnlyList<NotificationGroup> groups);

    /// <summary>Replaces an earlier one of the same id.</summary>
    void Schedule(LocalNotification notification);

    void Cancel(int id);

    /// <summary>Also takes away those that are shown already.</summary>
    void CancelAll();
}
