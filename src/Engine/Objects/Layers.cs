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

    public static string NameOf(int layer) => s_names[layer] ?? layer.ToString();

    public static int Find(string name)
    {
        int layer = Array.IndexOf(s_names, name);
        return layer >= 0 ? layer : throw new ArgumentException($"There is no layer named \"{name}\".");
    }

    public static int Mask(params ReadOnlySpan<string> names)
    {
        int mask = 0;
        foreach (string name in names) mask |= 1 << Find(name);
        return mask;
    }

    public static bool Contains(int mask, int layer) => (mask >> layer & 1) != 0;
}
