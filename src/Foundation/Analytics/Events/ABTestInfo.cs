namespace Foundation;

/// <summary>An experiment and the variant that the player has in it.</summary>
public readonly record struct ABTestInfo(string? Name, string? Variant)
{
    public static ABTestInfo Default => new("game_mode", "link_match");

    public override string ToString() => $"{{{Name}: {Variant}}}";
}
