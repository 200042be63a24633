namespace Engine.Logging;

/// <summary>Says which callback failed; the failure itself is the inner exception.</summary>
public sealed class CallbackException(string message, Exception cause) : Exception(message, cause);
