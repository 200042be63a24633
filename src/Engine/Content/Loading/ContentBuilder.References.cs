using Engine.Assets;
using Engine.Objects;

namespace Engine.Content;

/// <summary>References: to objects and components of the same file by name, to all else by its path under content/.</summary>
sealed partial class ContentBuilder
{
    /// <summary>An object may be named relative to the component's own: "Layout/Title", or "." for that object itself.</summary>
    bool TryReadReference(Type type, string text, Site site, out object? value)
    {
        if (type.IsAssignableTo(typeof(AssetReference)))
        {
            value = Activator.CreateInstance(type, text);
            if (!ContentFiles.ExistsAsAsset(text) && Catalogue.RemotePackOf(text) == null)
                Report(site, $"is \"{text}\", but there is nothing of that path under content/.");
            return true;
        }

        value = MayBeInTree(type) ? FindInTree(site.Own, text, type) : null;
        if (value != null) return true;
        if (!IsObjectOrComponent(type) || HasFile(text)) return (value = FindAsset(type, text, site)) != null;
        string wanted = type == typeof(SceneObject) ? "object" : $"object with a {type.Name}";
        Report(site, $"names \"{text}\", but there is no {wanted} of that name, nor a template{SuggestObject(text)}");
        return false;
    }

    void FillOpenReferences(object target, AuthoredType type, SceneObject? own, int line)
    {
        foreach (var member in type.References)
        {
            if (member.Get(target) == null && !BindByName(target, member, own) && member.IsRequired)
                FillRequired(target, member, new Site(own, line, type.Type.Name, member.Name));
        }
    }

    /// <summary>Binds an unset reference to the object that has the field's name, or to a component on it.</summary>
    static bool BindByName(object target, AuthoredMember member, SceneObject? own)
    {
        if (ReferenceEquals(own, null) || !MayBeInTree(member.Type)) return false;
        object? found = ObjectSearch.ByFieldName(own, member.PlainName, member.Type);
        if (found != null) member.Set(target, found);
        return found != null;
    }

    static void BindBelow(SceneObject o)
    {
        foreach (var component in o.GetAllBelow<Component>(includeInactive: true))
        {
            foreach (var member in AuthoredType.Of(component.GetType()).References)
            {
                if (member.Get(component) == null) BindByName(component, member, component.Owner);
            }
        }
    }

    /// <summary>Lists start empty; for all else there is nothing to guess.</summary>
    void FillRequired(object target, AuthoredMember member, Site site)
    {
        if (ElementType(member.Type) is { } itemType) member.Set(target, MakeList(member.Type, itemType, []));
        else if (DictionaryTypes(member.Type) != null) member.Set(target, Activator.CreateInstance(member.Type));
        else if (!MayBeInTree(member.Type)) Report(site, $"is missing; expected {Expected(member.Type)}.");
        else Report(site, $"is missing; expected {Expected(member.Type)}, or such an object named \"{member.Name}\" below.");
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

    /// <summary>A component stands for the template that has it at its top.</summary>
    object? FindAsset(Type type, string path, Site site)
    {
        bool isComponent = type.IsAssignableTo(typeof(Component));
        object? found;
        try { found = Assets.Assets.Find(isComponent ? typeof(SceneObject) : type, path); }
        catch (Exception e)
        {
            // Catches everything, since each loader throws its own exceptions.
            Report(site, $"is \"{path}\", which can't be loaded: {e.Message}");
            return null;
        }

        if (isComponent && found != null) found = ObjectSearch.Take((SceneObject)found, type);
        string kind = type == typeof(SceneObject) ? "template" : type.Name;
        if (found == null) Report(site, $"is \"{path}\", but there is no {kind} of that path under content/.");
        return found;
    }

    string SuggestObject(string name) =>
        Suggestion.For(name, m_roots.SelectMany(static r => ObjectSearch.NamesBelow(r).Prepend(r.Name)));

    static bool HasFile(string path) => path.Length > 0 && ContentFiles.Exists(path + ".xml");

    static bool IsObjectOrComponent(Type type) => type == typeof(SceneObject) || type.IsAssignableTo(typeof(Component));

    static bool MayBeInTree(Type type) => IsObjectOrComponent(type) || type.IsInterface || type == typeof(EngineObject);

    static string Expected(Type type) =>
        TextFormats.For(type) is { } format ? format.Expected
        : type == typeof(SceneObject) ? "the name of an object"
        : MayBeInTree(type) ? $"the name of an object with a {type.Name}"
        : $"the path of a {type.Name}";
}
