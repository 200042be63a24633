using System.Reflection;

namespace Core.Texts;

/// <summary>Reads texts that are embedded in an assembly.</summary>
public static class AssemblyResourceLoader
{
    /// <summary>The first resource whose name has this suffix, ignoring case.</summary>
    public static string? ReadContent(Assembly assembly, string resourceName)
    {
        string name = assembly.GetManifestResourceNames()
                .FirstOrDefault(n => n.EndsWith(resourceName, StringComparison.OrdinalIgnoreCase))
            ?? throw new ArgumentException($"Resource '{resourceName}' not found in assembly '{assembly.FullName}'");
        using var stream = assembly.GetManifestResourceStream(name);
        if (stream == null) return null;
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
