namespace Levels;

/// <summary>A line of a sketch makes no sense.</summary>
sealed class SketchException(string message) : Exception(message);
