namespace Foundation.DeviceMessaging;

/// <param name="Type">The kind, by which receivers subscribe.</param>
/// <param name="Payload">Text whose format depends on the type.</param>
public sealed record Message(string Type, string Payload = "");
