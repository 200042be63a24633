namespace Engine.Languages;

/// <summary>A supported language: its code, such as "tr", and its native name.</summary>
public sealed record Locale(string Code, string Name);
