namespace ZarederIdeve.Contracts.Monetization;

/// <summary>A <c>ConditionDto</c> as it is kept in memory.</summary>
public sealed class Condition
{
    public string Node { get; set; } = MonetizationConditionNodes.And;

    public List<Condition>? Children { get; set; }

    public Requirement? Requirement { get; set; }
}
