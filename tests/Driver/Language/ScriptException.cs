namespace Driver;

/// <summary>A line of the script could not be parsed, or its expectation failed.</summary>
sealed class ScriptException(string message) : Exception(message);
