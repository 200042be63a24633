namespace Engine.Objects;

/// <summary>The tags that the project's settings file allows; see <see cref="SceneObject.Tag"/>.</summary>
public static class Tags
{
    static readonly List<string> s_all = [];

    public static IReadOnlyList<string> All => s_all;

    public static bool IsKnown(string tag) => s_all.Contains(tag);

    public static void Define(string tag)
    {
        if (!IsKnown(tag)) s_all.Add(tag);
    }
}
