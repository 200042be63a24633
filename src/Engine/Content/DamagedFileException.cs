namespace Engine.Content;

/// <summary>Nothing could be made of a file. What is wrong with it has been reported line by line.</summary>
public sealed class DamagedFileException(string message) : Exception(message);
