namespace Engine.Device;

/// <summary>A message that the system shows at a set time, also while the game is closed.</summary>
/// <param name="Channel">The id of its <see cref="NotificationGroup"/>.</param>
public sealed record LocalNotification(int Id, string Title, string Text, DateTimeOffset Time, string Channel = "");
