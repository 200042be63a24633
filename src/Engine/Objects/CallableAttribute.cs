namespace Engine.Objects;

/// <summary>
/// Lets content files, clips and messages call this method by its name. Nothing else can be called that way, since
/// content may also arrive by download. The method takes one argument at most.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CallableAttribute : Attribute;
