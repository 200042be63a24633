namespace ZarederIdeve.Contracts.Monetization;

/// <summary>The kinds of node in an offer's condition.</summary>
public static class MonetizationConditionNodes
{
    public const string And = "and";
    public const string Or = "or";
    public const string Requirement = "requirement";

    public static IReadOnlyList<string> All { get; } = [And, Or, Requirement];
}
