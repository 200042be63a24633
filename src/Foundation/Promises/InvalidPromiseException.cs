namespace Foundation.Promises;

/// <summary>Thrown when a promise's pooled entry has completed and been reused.</summary>
public sealed class InvalidPromiseException(string message) : PromiseException(message);
