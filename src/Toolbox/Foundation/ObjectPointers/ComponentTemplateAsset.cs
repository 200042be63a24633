namespace Foundation;

/// <summary>A <see cref="ComponentTemplate"/> as a shared asset.</summary>
public sealed class ComponentTemplateAsset : DataAsset
{
    [Authored] public ComponentTemplate Template { get; set; } = new();
}
