using Engine.Objects;

namespace Engine.Content;

/// <summary>References: to objects and components of the same file by name, to everything else by its path under content/.</summary>
sealed partial class ContentBuilder
{
    /// <summary>An object may be named relative to the component's own: "Layout/Title", or "." for that object itself.</summary>
    bool TryReadReference(Type type, string text, Site site, string label, out object? value)
    {
        value = null;
        if (type.IsAssignableTo(typeof(AssetReference))) return TryMakeAssetReference(type, text, site, label, out value);
        if (MayBeInTree(type) && (value = FindInTree(site.Own, text, type)) != null) return true;
        bool isObject = type == typeof(SceneObject) || type.IsAssignableTo(typeof(Component));
        if (!isObject || HasFile(text))
        {
            value = FindAsset(type, text, site.Line, label);
            return value != null;
        }

        file.Report(site.Line, $"{label} names \"{text}\", but there is no object{(type == typeof(SceneObject) ? "" : $" with a {type.Name}")} of that name, nor a template{SuggestObject(text)}");
        return false;
    }

    /// <summary>A reference that nobody wrote binds to the object, or the component on it, that has the field's own name.</summary>
    void FillOpenReferences(object target, AuthoredType type, SceneObject? own, int line)
    {
        foreach (var member in type.References)
        {
            if (member.Get(target) != null) continue;
            if (!ReferenceEquals(own, null) && MayBeInTree(member.Type) && ObjectSearch.ByFieldName(own, member.PlainName, member.Type) is { } found) member.Set(target, found);
            else if (line == 0 || !member.IsRequired) continue;
            else if (ElementType(member.Type) is { } itemType) member.Set(target, MakeList(member.Type, itemType, []));
            else if (DictionaryTypes(member.Type) != null) member.Set(target, Activator.CreateInstance(member.Type));
            else file.Report(line, $"{Label(type, member)} is missing; expected {Expected(member.Type)}{(MayBeInTree(member.Type) ? $", or such an object named \"{member.Name}\" below" : "")}.");
        }
    }

    void FillOpenReferencesBelow(SceneObject o)
    {
        foreach (var component in o.GetAllBelow<Component>(includeInactive: true))
            FillOpenReferences(component, AuthoredType.Of(component.GetType()), component.Owner, line: 0);
    }

    /// <summary>Looks below the component's own object first, then through the whole file.</summary>
    object? FindInTree(SceneObject? own, string path, Type type)
    {
        if (!ReferenceEquals(own, null))
        {
            if (path == ".") return ObjectSearch.Take(own, type);
            if (ObjectSearch.Below(own, path, type) is { } near) return near;
        }

        foreach (var root in m_roots)
        {
            if (root.Name == path && ObjectSearch.Take(root, type) is { } top) return top;
            if (ObjectSearch.Below(root, path, type) is { } found) return found;
        }

        return null;
    }

    object? FindAsset(Type type, string path, int line, string label)
    {
        try
        {
            if (type.IsAssignableTo(typeof(Component)))
            {
                var template = FindTemplate(path, line);
                if (template == null) return null;
                object? component = ObjectSearch.Take(template, type);
                if (component == null) file.Report(line, $"{label} names the template \"{path}\", which has no {type.Name}.");
                return component;
            }

            if (Assets.Assets.Find(type, path) is { } asset) return asset;
            file.Report(line, $"{label} is \"{path}\", but there is no {type.Name} of that path under content/.");
        }
        catch (Exception e) when (e is InvalidDataException or IOException or UnauthorizedAccessException or InvalidOperationException)
        {
            file.Report(line, $"{label} is \"{path}\", which can't be loaded: {e.Message}");
        }

        return null;
    }

    SceneObject? FindTemplate(string path, int line)
    {
        if (HasFile(path)) return (SceneObject?)FindAsset(typeof(SceneObject), path, line, "template");
        file.Report(line, $"There is no template content/{path}.xml.");
        return null;
    }

    bool TryMakeAssetReference(Type type, string path, Site site, string label, out object? value)
    {
        value = Activator.CreateInstance(type, path);
        if (Assets.ContentFiles.ExistsAsAsset(path)) return true;
        file.Report(site.Line, $"{label} is \"{path}\", but there is nothing of that path under content/.");
        return false;
    }

    string SuggestObject(string name) => Suggestion.For(name, m_roots.SelectMany(static r => ObjectSearch.NamesBelow(r).Prepend(r.Name)));

    static bool HasFile(string path) => path.Length > 0 && Assets.ContentFiles.Exists(path + ".xml");

    static bool MayBeInTree(Type type) => type.IsInterface || type.IsAssignableTo(typeof(Component)) || type == typeof(SceneObject) || type == typeof(EngineObject);

    static string Expected(Type type) =>
        TextFormats.For(type) is { } format ? format.Expected
        : type.IsAssignableTo(typeof(Component)) || type == typeof(SceneObject) ? $"the name of {(type == typeof(SceneObject) ? "an object" : $"an object with a {type.Name}")}"
        : $"the path of a {type.Name}";
}
