using Engine.Objects;

namespace Foundation;

/// <summary>The settings of a component as text.</summary>
public sealed class ComponentTemplate
{
    /// <summary>The name of the component's class.</summary>
    [Authored] public string TypeName { get; set; } = "";

    [Authored] public string Json { get; set; } = "";
}
