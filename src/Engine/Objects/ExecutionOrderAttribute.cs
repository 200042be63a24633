namespace Engine.Objects;

/// <summary>Callbacks of a class with a lower order run before those of a higher one. Without it the order is 0.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ExecutionOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}
