using Engine.Drawing;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Finds what a reference in a content file means: an object or component of the same file by name, all else by its path under
/// content/.
/// </summary>
/// <param name="roots">The top objects of the file, as far as they are built.</param>
sealed class ReferenceFinder(ContentFile file, IReadOnlyList<SceneObject> roots)
{
    /// <summary>An object may be named relative to the component's own: "Layout/Title", or "." for that object itself.</summary>
    public bool TryFind(Type type, string text, Site site, out object? value)
    {
        if (type.IsAssignableTo(typeof(AssetReference)))
        {
            value = Activator.CreateInstance(type, text);
            if (!ContentFiles.ExistsAsAsset(text) && Catalogue.RemotePackOf(text) == null)
                file.Report(site, $"is \"{text}\", but there is nothing of that path under content/.");
            return true;
        }

        value = MayBeInTree(type) ? FindInTree(site.Own, text, type) : null;
        if (value != null) return true;
        if (!IsObjectOrComponent(type) || HasFile(text)) return (value = FindAsset(type, text, site)) != null;
        string wanted = type == typeof(SceneObject) ? "object" : $"object with a {type.Name}";
        file.Report(site, $"names \"{text}\", but there is no {wanted} of that name, nor a template{SuggestHolder(type, text, site)}");
        return false;
    }

    /// <summary>Looks below the component's own object first, then through the whole file.</summary>
    public object? FindInTree(SceneObject? own, string path, Type type)
    {
        if (!ReferenceEquals(own, null))
        {
            if (path == ".") return ObjectSearch.Take(own, type);
            if (ObjectSearch.Below(own, path, type) is { } near) return near;
        }

        foreach (var root in roots)
        {
            if (root.Name == path && ObjectSearch.Take(root, type) is { } top) return top;
            if (ObjectSearch.Below(root, path, type) is { } found) return found;
        }

        return null;
    }

    /// <summary>A component stands for the template that has it at its top.</summary>
    public object? FindAsset(Type type, string path, Site site)
    {
        bool isComponent = type.IsAssignableTo(typeof(Component));
        object? found;
        string suggestion = ".";
        try
        {
            found = Assets.Find(isComponent ? typeof(SceneObject) : type, path);
            if (found == null && type == typeof(Sprite)) suggestion = Suggestion.For(path, SpriteAtlas.ListSprites());
        }
        catch (Exception e)
        {
            // Catches everything, since each loader throws its own exceptions.
            file.Report(site, $"is \"{path}\", which can't be loaded: {e.Message}");
            return null;
        }

        if (isComponent && found != null) found = ObjectSearch.Take((SceneObject)found, type);
        string kind = type == typeof(SceneObject) ? "template" : type.Name;
        string problem = AuthoredFiles.IsDamaged(path)
            ? "which is damaged."
            : $"but there is no {kind} of that path under content/{suggestion}";
        if (found == null) file.Report(site, $"is \"{path}\", {problem}");
        return found;
    }

    /// <summary>The named object may have the component further below, as a button has its text.</summary>
    string SuggestHolder(Type type, string text, Site site)
    {
        if (FindInTree(site.Own, text, typeof(SceneObject)) is not SceneObject named) return SuggestObject(text);
        return ObjectSearch.PathBelow(named, type) is { } path ? $"; did you mean \"{text}/{path}\"?" : ".";
    }

    public string SuggestObject(string name) =>
        Suggestion.For(name, roots.SelectMany(static r => ObjectSearch.NamesBelow(r).Prepend(r.Name)));

    public static bool HasFile(string path) => path.Length > 0 && ContentFiles.Exists(path + ".xml");

    public static bool IsObjectOrComponent(Type type) => type == typeof(SceneObject) || type.IsAssignableTo(typeof(Component));

    public static bool MayBeInTree(Type type) => IsObjectOrComponent(type) || type.IsInterface || type == typeof(EngineObject);
}
