namespace Engine.Content;

/// <summary>Thrown when a content file can't be used at all. Its errors have already been reported, with their lines.</summary>
public sealed class DamagedFileException(string message) : Exception(message);
