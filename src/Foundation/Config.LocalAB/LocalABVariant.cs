using Engine.Objects;

namespace Foundation;

/// <summary>One variant of a <see cref="LocalABTest"/>: the settings that it applies.</summary>
public sealed class LocalABVariant
{
    [Authored] public string VariantName { get; set; } = "";

    /// <summary>The variant's share of the installs, measured against the weights of the others.</summary>
    [Authored] public float Weight { get; set; } = 1;

    [Authored] public List<ConfigEntry> ConfigSet { get; set; } = [];
}
