using Engine.Objects;

namespace Driver;

/// <summary>Finds active objects by name, or by a path such as "ShopPopup/CloseButton", which may skip levels.</summary>
static class ObjectFinder
{
    public static SceneObject Find(Session session, string path) =>
        FindAll(path) is [var first, ..] ? first : throw session.Failure($"no active object is named \"{path}\"");

    /// <summary>In the order of the scenes' trees.</summary>
    public static List<SceneObject> FindAll(string path)
    {
        var found = new List<SceneObject>();
        string[] names = path.Split('/');
        foreach (var scene in (Scene[])[.. Scenes.All, Scenes.Lasting])
        {
            foreach (var root in scene.Roots) Collect(root, names, found);
        }

        return found;
    }

    public static string PathOf(SceneObject o) => o.Parent != null ? $"{PathOf(o.Parent)}/{o.Name}" : o.Name;

    static void Collect(SceneObject o, ReadOnlySpan<string> names, List<SceneObject> found)
    {
        if (!o.IsActive) return;
        if (o.Name == names[0])
        {
            if (names.Length == 1) found.Add(o);
            else names = names[1..];
        }

        foreach (var child in o.Children) Collect(child, names, found);
    }
}
