using Engine.Objects;

namespace Engine.Content;

/// <summary>Looks up objects by name while a file is read; inactive ones count.</summary>
static class ObjectSearch
{
    /// <summary>The object itself or the component on it, whichever the type asks for.</summary>
    public static object? Take(SceneObject o, Type type)
    {
        if (type.IsAssignableFrom(typeof(SceneObject))) return o;
        foreach (var component in o.Components)
        {
            if (type.IsInstanceOfType(component)) return component;
        }

        return null;
    }

    /// <summary>The first match of a name or a path such as "Layout/Title" below an object, in tree order.</summary>
    public static object? Below(SceneObject o, string path, Type type)
    {
        var direct = o.Find(path);
        if (direct != null && Take(direct, type) is { } found) return found;
        foreach (var child in o.Children)
        {
            if (Below(child, path, type) is { } deeper) return deeper;
        }

        return null;
    }

    /// <summary>As <see cref="Below"/>, for the name of a field: "m_" and the case of letters don't count.</summary>
    public static object? ByFieldName(SceneObject o, string plainName, Type type)
    {
        foreach (var child in o.Children)
        {
            bool isNamedSo = AuthoredMember.WithoutPrefix(child.Name).Equals(plainName, StringComparison.OrdinalIgnoreCase);
            if (isNamedSo && Take(child, type) is { } found) return found;
            if (ByFieldName(child, plainName, type) is { } deeper) return deeper;
        }

        return null;
    }

    /// <summary>The way to the first object below that has the component.</summary>
    public static string? PathBelow(SceneObject o, Type type)
    {
        foreach (var child in o.Children)
        {
            if (Take(child, type) != null) return child.Name;
            if (PathBelow(child, type) is { } path) return $"{child.Name}/{path}";
        }

        return null;
    }

    public static IEnumerable<string> NamesBelow(SceneObject o)
    {
        for (int i = 0; i < o.ChildCount; i++)
        {
            yield return o.Child(i).Name;
            foreach (string name in NamesBelow(o.Child(i))) yield return name;
        }
    }
}
