namespace Engine.Device;

public interface INotifications
{
    bool IsPermitted { get; }

    /// <summary>Lets the system ask the player. The answer comes once, on the main thread.</summary>
    void RequestPermission(Action<PermissionAnswer> onAnswered);

    IReadOnlyCollection<LocalNotification> Scheduled { get; }

    /// <summary>Replaces an earlier one of the same id.</summary>
    void Schedule(LocalNotification notification);

    void Cancel(int id);

    void CancelAll();
}
