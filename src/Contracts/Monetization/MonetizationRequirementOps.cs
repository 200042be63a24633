namespace ZarederIdeve.Contracts.Monetization;

/// <summary>How a requirement compares the player's value, on the left, with its own.</summary>
public static class MonetizationRequirementOps
{
    public const string Eq = "Eq";
    public const string Lt = "Lt";
    public const string Lte = "Lte";
    public const string Gt = "Gt";
    public const string Gte = "Gte";

    public static IReadOnlyList<string> All { get; } = [Eq, Lt, Lte, Gt, Gte];
}
