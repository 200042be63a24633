namespace Engine.Device;

public interface INotifications
{
    bool IsPermitted { get; }

    IReadOnlyCollection<LocalNotification> Scheduled { get; }

    /// <summary>Replaces an earlier one of the same id.</summary>
    void Schedule(LocalNotification notification);

    void Cancel(int id);

    void CancelAll();
}
