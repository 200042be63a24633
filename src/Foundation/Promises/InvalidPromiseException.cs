namespace Foundation.Promises;

/// <summary>The promise names an entry that has ended and been reused.</summary>
public sealed class InvalidPromiseException(string message) : PromiseException(message);
