namespace Foundation.WorkScheduling;

/// <summary>The allow-list of job classes. A stored job can't instantiate any other class.</summary>
static class JobTypes
{
    static readonly Dictionary<string, Type> s_types = [];

    public static void Add(string name, Type type) => s_types[name] = type;

    public static string NameOf(Type type)
    {
        foreach (var (name, known) in s_types)
        {
            if (known == type) return name;
        }
        throw new InvalidOperationException($"Type {type.FullName} is not registered as a persistent job.");
    }

    /// <param name="name">As registered, or the full one of the class: "Namespace.Class, Assembly, Version=...".</param>
    public static Type Find(string name) =>
        s_types.GetValueOrDefault(name.Split(',')[0].Split('.', '+')[^1]) ?? throw new TypeLoadException($"Type {name} not found");
}
