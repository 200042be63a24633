namespace Driver;

/// <summary>
/// Makes a static method a topic of "print", "expect" and "until". It takes nothing or the <see cref="Session"/>, and returns
/// what can be written as JSON: a value, a list, an anonymous object, or null.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class TopicAttribute(string name, string help) : Attribute
{
    public string Name => name;

    public string Help => help;

    /// <summary>Left out of a bare "print", which stays short enough to be read.</summary>
    public bool OnRequest { get; init; }
}
