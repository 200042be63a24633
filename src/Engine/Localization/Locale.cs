namespace Engine.Localization;

/// <summary>A language that the game speaks: its code, such as "tr", and its own name for itself.</summary>
public sealed record Locale(string Code, string Name);
