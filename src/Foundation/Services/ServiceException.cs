namespace Foundation;

/// <summary>Says which service failed, and where; the failure itself is the inner exception.</summary>
public sealed class ServiceException(string message, Exception cause) : Exception(message, cause);
