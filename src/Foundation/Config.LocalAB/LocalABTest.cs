using Engine.Objects;

namespace Foundation;

/// <summary>An A/B test whose variant each install picks at random, once and permanently.</summary>
public sealed class LocalABTest : DataAsset
{
    [Authored] public string TestName { get; set; } = "Test1";

    /// <summary>Installs that began with an older build don't take part.</summary>
    [Authored] public int MinInstallBuild { get; set; }

    [Authored] public List<LocalABVariant> Variants { get; set; } = [];

    /// <summary>Where the install keeps the name of its variant.</summary>
    public string ConfigKey => $"LocalAB_{TestName}_Variant";

    public LocalABVariant? GetVariant(string name) => Variants.Find(each => each.VariantName == name);

    /// <summary>By weight, the random number going from 0 to 1, both included.</summary>
    public LocalABVariant SelectVariant(float random)
    {
        float aim = Variants.Sum(each => each.Weight) * random;
        float total = 0;
        foreach (var variant in Variants)
        {
            total += variant.Weight;
            if (aim < total + 0.00001f) return variant;
        }
        return Variants[^1];
    }

    /// <summary>For checks of the content: all variants must set the same keys.</summary>
    public void AssertValid()
    {
        var keySets = Variants.Select(each =>
            string.Join('\n', each.ConfigSet.Select(entry => entry.Key).Order(StringComparer.Ordinal)));
        if (keySets.Distinct().Count() != 1)
            throw new InvalidDataException("Groups must have the same config variants in the same order");
    }
}
