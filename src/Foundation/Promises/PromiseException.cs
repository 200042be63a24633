namespace Foundation.Promises;

/// <summary>The promise library was used wrongly.</summary>
public class PromiseException(string message, Exception? cause = null) : Exception(message, cause);

/// <summary>Thrown when a promise's pooled entry has completed and been reused.</summary>
public sealed class InvalidPromiseException(string message) : PromiseException(message);

/// <summary>Thrown when a promise has more awaiters than its capacity allows.</summary>
public sealed class PromiseAwaiterCapacityException(string message) : PromiseException(message);
