namespace Driver;

/// <summary>A line of the script could not be read or did not come true.</summary>
sealed class ScriptException(string message) : Exception(message);
