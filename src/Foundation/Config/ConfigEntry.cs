using Engine.Objects;

namespace Foundation;

/// <summary>An authored setting.</summary>
public sealed class ConfigEntry
{
    [Authored] public string Key { get; set; } = "";

    [Authored] public string Value { get; set; } = "";

    /// <summary>In an A/B test: the install keeps the value that it got first.</summary>
    [Authored] public bool FirstOpenOnly { get; set; }
}
