namespace Engine.Device;

/// <summary>A message that the system shows at a set time, also while the game is closed.</summary>
public sealed record LocalNotification(int Id, string Title, string Text, DateTimeOffset Time, string Data = "");
