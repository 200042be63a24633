/*
 * Carries the key-value data of one push message to MessageReceived listeners.
 */
namespace Foundation;

public sealed record FirebaseMessage(IReadOnlyDictionary<string, string> Data);
