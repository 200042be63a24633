namespace Driver;

/// <summary>One command of a script with its words.</summary>
public sealed record ScriptLine(int Number, string Text, string Command, string[] Arguments);
