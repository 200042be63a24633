namespace ZarederIdeve.Contracts.Monetization;

/// <summary>A <c>RequirementDto</c> as it is kept in memory.</summary>
public sealed class Requirement
{
    public string Item { get; set; } = MonetizationRequirementItems.CurrentLevel;

    public string Op { get; set; } = MonetizationRequirementOps.Eq;

    public int Value { get; set; }

    public string? SubValue { get; set; }
}
