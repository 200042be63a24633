namespace Core.Notifications;

/// <summary>The order in which notifications use a day's budget. <see cref="P1"/> is sent even beyond it.</summary>
public enum NotificationPriority
{
    P1 = 1,
    P2 = 2,
    P3 = 3,
    P4 = 4,
}
