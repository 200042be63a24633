using Engine.Objects;

namespace Foundation;

/// <summary>A <see cref="ComponentTemplate"/> that several can refer to.</summary>
public sealed class ComponentTemplateAsset : DataAsset
{
    [Authored] public ComponentTemplate Template { get; set; } = new();
}
