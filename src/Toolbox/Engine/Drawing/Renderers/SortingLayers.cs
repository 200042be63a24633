namespace Engine.Drawing;

/// <summary>Names for sorting layers, from back to front. The project's settings file fills the list.</summary>
public static class SortingLayers
{
    static string[] s_names = ["Default"];

    public static IReadOnlyList<string> Names => s_names;

    public static void Define(params string[] names) => s_names = names;

    public static int Find(string name)
    {
        int layer = Array.IndexOf(s_names, name);
        return layer >= 0 ? layer : throw new ArgumentException($"There is no sorting layer named \"{name}\".");
    }
}
