namespace Engine.Content;

/// <summary>The name by which content files call a class, where its own would be awkward there.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class ContentNameAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
