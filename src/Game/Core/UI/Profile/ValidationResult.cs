namespace Core.UI;

/// <summary>Whether a name is allowed.</summary>
/// <param name="Message">Why not, in the player's language; empty for a good name.</param>
public readonly record struct ValidationResult(bool IsValid, string Message);
