namespace Foundation.Promises;

/// <summary>More methods want to wait for one promise than it has room for.</summary>
public sealed class PromiseAwaiterCapacityException(string message) : PromiseException(message);
