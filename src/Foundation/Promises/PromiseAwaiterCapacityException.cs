namespace Foundation.Promises;

/// <summary>Thrown when a promise has more awaiters than its capacity allows.</summary>
public sealed class PromiseAwaiterCapacityException(string message) : PromiseException(message);
