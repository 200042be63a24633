using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Content;

/// <summary>
/// The classes that content files can name. Each assembly has its own list, written by a source generator, so that only the
/// classes in use are ever loaded. An assembly registers itself on the thread that uses it first, whatever others read meanwhile.
/// </summary>
public static class ContentTypes
{
    static readonly Lock s_lock = new();

    /// <summary>Replaced as a whole, so that what was found in the old lists never counts for the new ones.</summary>
    static volatile Known s_known = new([]);

    /// <summary>The list reads "\nNAME FULLNAME\nNAME FULLNAME\n".</summary>
    public static void Register(Assembly assembly, string list)
    {
        lock (s_lock) s_known = new([.. s_known.Assemblies, (assembly, list)]);
    }

    /// <summary>
    /// The classes of that name that can stand where the base class is wanted. There should be one; where two share a
    /// name, more of the full name tells them apart, as in "UI.Rect".
    /// </summary>
    public static IReadOnlyList<Type> Find(string name, Type baseType)
    {
        var known = s_known;
        if (known.Found.TryGetValue((name, baseType), out var before)) return before;
        var found = new List<Type>();
        string shortName = name[(name.LastIndexOf('.') + 1)..];
        foreach (var (assembly, list) in known.Assemblies)
        {
            for (int at = 0; (at = list.IndexOf($"\n{shortName} ", at, StringComparison.Ordinal)) >= 0;)
            {
                at += shortName.Length + 2;
                string fullName = list[at..list.IndexOf('\n', at)];
                if (shortName != name && !("." + fullName).EndsWith("." + name, StringComparison.Ordinal)) continue;
                if (assembly.GetType(fullName) is { } type && type.IsAssignableTo(baseType)) found.Add(type);
            }
        }

        return known.Found[(name, baseType)] = [.. found];
    }

    /// <summary>All names that could stand where the base class is wanted: for help with a wrong one.</summary>
    internal static IEnumerable<string> NamesFor(Type baseType)
    {
        foreach (var (assembly, list) in s_known.Assemblies)
        {
            foreach (string line in list.Split('\n', StringSplitOptions.RemoveEmptyEntries))
            {
                int space = line.IndexOf(' ');
                if (assembly.GetType(line[(space + 1)..]) is { } type && type.IsAssignableTo(baseType))
                    yield return line[..space];
            }
        }
    }

    sealed class Known((Assembly Assembly, string List)[] assemblies)
    {
        public (Assembly Assembly, string List)[] Assemblies => assemblies;

        public ConcurrentDictionary<(string Name, Type Base), Type[]> Found { get; } = new();
    }
}
