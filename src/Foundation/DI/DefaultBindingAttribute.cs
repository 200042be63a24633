namespace Foundation;

/// <summary>On an interface or abstract class: what <see cref="DI.Resolve{T}"/> creates when nothing was bound.</summary>
[AttributeUsage(AttributeTargets.Interface | AttributeTargets.Class, Inherited = false)]
public sealed class DefaultBindingAttribute(Type type) : Attribute
{
    public Type Type { get; } = type;
}
