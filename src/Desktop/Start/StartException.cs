namespace Desktop.Start;

/// <summary>The program can't start; the message is for the person who started it.</summary>
public class StartException(string message) : Exception(message);

/// <summary>The game runs already and has come to the front, which is what the player wanted.</summary>
public sealed class AlreadyRunningException() : StartException($"{GameProgram.Title} is already running.");
