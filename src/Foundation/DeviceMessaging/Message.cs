namespace Foundation.DeviceMessaging;

/// <param name="Type">The kind, by which receivers subscribe.</param>
/// <param name="Payload">Text of that kind's own form.</param>
public sealed record Message(string Type, string Payload = "");
