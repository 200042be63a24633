namespace Foundation;

/// <summary>A component's type name and its settings as JSON.</summary>
public sealed class ComponentTemplate
{
    /// <summary>The name of the component's class.</summary>
    [Authored] public string TypeName { get; set; } = "";

    [Authored] public string Json { get; set; } = "";
}
