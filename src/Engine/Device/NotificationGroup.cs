namespace Engine.Device;

/// <summary>Notifications that a player can switch off together in the system's settings.</summary>
public sealed record NotificationGroup(string Id, string Name, string Description);
