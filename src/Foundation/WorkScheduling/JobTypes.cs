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

    public static Type Find(string name)
    {
        if (s_types.TryGetValue(name, out var type)) return type;

        // Older saves hold "Namespace.Class, Assembly, Version=...". The class is still known by the last word of its name.
        string className = name.Split(',')[0].Split('.', '+')[^1];
        foreach (var known in s_types.Values)
        {
            if (known.Name == className) return known;
        }
        throw new TypeLoadException($"Type {name} not found");
    }
}
