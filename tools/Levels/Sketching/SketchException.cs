namespace Levels;

/// <summary>Thrown for an invalid line of a sketch, or an invalid command line.</summary>
sealed class SketchException(string message) : Exception(message);
