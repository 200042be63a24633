namespace Foundation.Promises;

/// <summary>The promise library was used wrongly.</summary>
public class PromiseException(string message, Exception? cause = null) : Exception(message, cause);
