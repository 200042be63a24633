namespace Core.UI;

/// <summary>What a name has to be like.</summary>
/// <param name="IgnoreSpace">Spaces don't count towards either length.</param>
public readonly record struct ValidationSettings(int MinLength, int MaxLength, bool IgnoreSpace, bool CanContainSpecialCharacters);
