namespace Foundation.JS;

/// <summary>The only error of the game that a script can catch; all others pass through it to its caller.</summary>
public class JSException(string? message) : Exception(message);
