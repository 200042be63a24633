using Engine.Objects;

namespace Foundation;

/// <summary>The settings that one feature ships, for the <see cref="ConfigDefaultsService"/>.</summary>
public sealed class ConfigDefaults : DataAsset
{
    [Authored] public List<ConfigEntry> Entries { get; set; } = [];
}
