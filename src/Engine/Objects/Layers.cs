namespace Engine.Objects;

/// <summary>Names for the 32 layers of <see cref="SceneObject.Layer"/>. The project's settings file fills the table.</summary>
public static class Layers
{
    public const int Default = 0;

    /// <summary>A mask that holds every layer.</summary>
    public const int All = -1;

    static readonly string[] s_names = new string[32];

    static Layers() => s_names[Default] = "Default";

    public static void Define(int layer, string name) => s_names[layer] = name;

    /// <summary>The names in use.</summary>
    public static IEnumerable<string> Names => s_names.Where(static n => n != null);

    public static int Find(string name) =>
        TryFind(name, out int layer) ? layer : throw new ArgumentException($"There is no layer named \"{name}\".");

    public static bool TryFind(string name, out int layer) => (layer = Array.IndexOf(s_names, name)) >= 0;

    public static int Mask(params ReadOnlySpan<string> names)
    {
        int mask = 0;
        foreach (string name in names) mask |= 1 << Find(name);
        return mask;
    }

    public static bool Contains(int mask, int layer) => (mask >> layer & 1) != 0;
}
