namespace Core.Notifications;

/// <summary>Who gets a day's budget first. <see cref="P1"/> is sent even beyond it.</summary>
public enum NotificationPriority
{
    P1 = 1,
    P2 = 2,
    P3 = 3,
    P4 = 4,
}
