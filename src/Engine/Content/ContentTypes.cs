using System.Reflection;

namespace Engine.Content;

/// <summary>
/// The classes that content files can name. Each assembly has its own list, written by a source generator, so that only the
/// classes in use are ever loaded.
/// </summary>
public static class ContentTypes
{
    static readonly List<(Assembly Assembly, string List)> s_assemblies = [];
    static readonly Dictionary<(string Name, Type Base), Type[]> s_found = [];

    /// <summary>The list reads "\nNAME FULLNAME\nNAME FULLNAME\n".</summary>
    public static void Register(Assembly assembly, string list)
    {
        s_assemblies.Add((assembly, list));
        s_found.Clear();
    }

    /// <summary>
    /// The classes of that name that can stand where the base class is wanted. There should be one; where two share a
    /// name, more of the full name tells them apart, as in "UI.Rect".
    /// </summary>
    public static IReadOnlyList<Type> Find(string name, Type baseType)
    {
        if (s_found.TryGetValue((name, baseType), out var known)) return known;
        var found = new List<Type>();
        string shortName = name[(name.LastIndexOf('.') + 1)..];
        foreach (var (assembly, list) in s_assemblies)
        {
            for (int at = 0; (at = list.IndexOf($"\n{shortName} ", at, StringComparison.Ordinal)) >= 0;)
            {
                at += shortName.Length + 2;
                string fullName = list[at..list.IndexOf('\n', at)];
                if (shortName != name && !("." + fullName).EndsWith("." + name, StringComparison.Ordinal)) continue;
                if (assembly.GetType(fullName) is { } type && type.IsAssignableTo(baseType)) found.Add(type);
            }
        }

        return s_found[(name, baseType)] = [.. found];
    }

    /// <summary>All names that could stand where the base class is wanted: for help with a wrong one.</summary>
    internal static IEnumerable<string> NamesFor(Type baseType)
    {
        foreach (var (assembly, list) in s_assemblies)
        {
            foreach (string line in list.Split('\n', StringSplitOptions.RemoveEmptyEntries))
            {
                int space = line.IndexOf(' ');
                if (assembly.GetType(line[(space + 1)..]) is { } type && type.IsAssignableTo(baseType))
                    yield return line[..space];
            }
        }
    }
}
