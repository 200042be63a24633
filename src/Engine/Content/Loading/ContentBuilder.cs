using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Builds what one content file describes, in two passes: first the tree of objects and components, then their values,
/// which may refer to anything in that tree. A mistake is reported, and the rest is built all the same.
/// </summary>
sealed partial class ContentBuilder(ContentFile file)
{
    /// <summary>The top objects of the file: one for a template, any number for a scene.</summary>
    readonly List<SceneObject> m_roots = [];

    /// <summary>What the second pass has to do, in the order of the file.</summary>
    readonly List<Action> m_values = [];

    readonly List<(ISelfCheck Target, int Line)> m_checks = [];

    /// <summary>The top objects of a scene, not yet in any.</summary>
    public IReadOnlyList<SceneObject> BuildScene()
    {
        var root = file.Root!;
        if (root.Name != SceneElement) file.Report(root.Line, $"A scene starts with <{SceneElement}>, not {root}.");
        foreach (var attribute in root.Attributes)
            file.Report(attribute.Line, $"{SceneElement} has no field \"{attribute.Name}\".");
        foreach (var child in root.Children) BuildObject(child, null);
        FillIn();
        return m_roots;
    }

    /// <summary>The tree of a template; the values follow with <see cref="FillIn"/>.</summary>
    public SceneObject? BuildTemplate(string defaultName)
    {
        var root = BuildObject(file.Root!, null);
        if (root != null && file.Root!["name"] == null && file.Root.Name == ObjectElement) root.Name = defaultName;
        return root;
    }

    public void FillIn()
    {
        foreach (var fill in m_values) fill();
        CheckFilled();
    }

    /// <summary>For mistakes that only show once everything has its value.</summary>
    public void CheckFilled()
    {
        foreach (var (target, line) in m_checks) target.FindMistakes(mistake => file.Report(line, mistake));
    }

    /// <summary>The data asset that the file is about, still without its values.</summary>
    public DataAsset? CreateAsset()
    {
        var type = FindClass(file.Root!, typeof(DataAsset), "data asset");
        return type != null ? (DataAsset)Activator.CreateInstance(type, nonPublic: true)! : null;
    }

    /// <summary>A file that holds nothing but a curve, a gradient or the like. Null if it is something else.</summary>
    public object? ReadPlainValue(Type wanted)
    {
        var root = file.Root!;
        if (root.Name != wanted.Name || TextFormats.For(wanted) == null) return null;
        return TryReadElement(wanted, root, null, new Site(null, root.Line, "File", wanted.Name), out object? value)
            ? value
            : null;
    }

    /// <summary>Fills a data asset, a record or a component from an element, then binds its unset references by name.</summary>
    public void Fill(object target, ContentElement element, SceneObject? own)
    {
        var type = AuthoredType.Of(target.GetType());
        foreach (var attribute in element.Attributes)
        {
            if (FindMember(type, attribute.Name, attribute.Line) is { } member) SetFromText(target, member, attribute, own);
        }

        foreach (var child in element.Children)
        {
            if (FindMember(type, child.Name, child.Line) is not { } member) continue;
            object? current = member.IsShorthand ? null : member.Get(target);
            var site = new Site(own, child.Line, type.Type.Name, member.Name);
            if (TryReadElement(member.Type, child, current, site, out object? value)) Set(target, member, value, site);
        }

        if (element.Text.Length > 0) file.Report(element.Line, $"{element} can't hold the text \"{element.Text}\".");
        FillOpenReferences(target, type, own, element.Line);
        if (target is ISelfCheck check) m_checks.Add((check, element.Line));
    }

    void SetFromText(object target, AuthoredMember member, ContentAttribute attribute, SceneObject? own)
    {
        var site = new Site(own, attribute.Line, target.GetType().Name, member.Name);
        object? current = IsEvent(member.Type) ? member.Get(target) : null;
        if (TryReadText(member.Type, attribute.Value, current, site, out object? value)) Set(target, member, value, site);
    }

    void Set(object target, AuthoredMember member, object? value, Site site)
    {
        try { member.Set(target, value); }
        catch (Exception e) { Report(site, $"refuses its value: {e.Message}"); }
    }

    AuthoredMember? FindMember(AuthoredType type, string name, int line)
    {
        var member = type.Find(name);
        if (member == null)
            file.Report(line, $"{type.Type.Name} has no field \"{name}\""
                + Suggestion.For(name, type.Members.Select(static m => m.ContentName)));
        return member;
    }

    /// <summary>The class that an element names, if it can stand where the base class is wanted.</summary>
    Type? FindClass(ContentElement element, Type baseType, string kind)
    {
        var found = ContentTypes.Find(element.Name, baseType);
        if (found.Count == 1) return found[0];
        file.Report(element.Line, found.Count == 0
            ? $"There is no {kind} \"{element.Name}\"{Suggestion.For(element.Name, ContentTypes.NamesFor(baseType))}"
            : $"\"{element.Name}\" could be {string.Join(" or ", found.Select(static t => t.FullName))}; "
                + "write more of the name.");
        return null;
    }

    void Report(Site site, string mistake) => file.Report(site.Line, $"{site} {mistake}");
}
