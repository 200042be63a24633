namespace Core.Notifications;

/// <summary>The group under which the system lists a notification.</summary>
public enum NotificationChannel
{
    Reminders = 0,
    Progress = 1,
    Events = 2,
}
