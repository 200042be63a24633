namespace Engine.Objects;

/// <summary>
/// A field or property whose value comes from content files and is copied when an object is cloned. A reference that is not
/// declared nullable must have a value.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute
{
    /// <summary>Another way to write in files what other members hold. Set in the order written; clones don't copy it.</summary>
    public bool Shorthand { get; init; }
}
