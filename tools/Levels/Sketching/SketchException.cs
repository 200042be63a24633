namespace Levels;

/// <summary>A line of a sketch, or the command line, makes no sense.</summary>
sealed class SketchException(string message) : Exception(message);
