using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Builds what one content file describes, in two passes: first the tree of objects and components, then their values,
/// which may refer to anything in that tree. A mistake is reported, and the rest is built all the same.
/// </summary>
sealed partial class ContentBuilder(ContentFile file)
{
    /// <summary>All top objects of the file: one for a template, any number for a scene.</summary>
    readonly List<SceneObject> m_roots = [];

    /// <summary>What the second pass has to do, in the order of the file.</summary>
    readonly List<Action> m_values = [];

    readonly List<(ISelfCheck Target, int Line)> m_checks = [];

    /// <summary>Builds the tree of a template; the values follow with <see cref="FillIn"/>.</summary>
    public SceneObject? BuildTemplate(string defaultName)
    {
        var root = BuildObject(file.Root!, null);
        if (root != null && file.Root!["name"] == null && file.Root.Name == ObjectElement) root.Name = defaultName;
        return root;
    }

    /// <summary>A file that holds nothing but a curve, a gradient or the like. None if it is something else.</summary>
    public object? ReadPlainValue(Type wanted)
    {
        var root = file.Root!;
        if (root.Name != wanted.Name || TextFormats.For(wanted) == null) return null;
        return TryReadElement(wanted, root, null, new Site(null, root.Line), wanted.Name, out object? value) ? value : null;
    }

    /// <summary>The data asset that the file is about, still without its values.</summary>
    public DataAsset? CreateAsset() =>
        FindClass(file.Root!, typeof(DataAsset), "data asset") is { } type ? (DataAsset)Activator.CreateInstance(type, nonPublic: true)! : null;

    /// <summary>The top objects of a scene, not yet in any.</summary>
    public IReadOnlyList<SceneObject> BuildScene()
    {
        var root = file.Root!;
        if (root.Name != SceneElement) file.Report(root.Line, $"A scene starts with <{SceneElement}>, not {root}.");
        foreach (var attribute in root.Attributes) file.Report(attribute.Line, $"{SceneElement} has no field \"{attribute.Name}\".");
        foreach (var child in root.Children) BuildObject(child, null);
        FillIn();
        return m_roots;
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

    /// <summary>Fills a data asset, a record or a component from an element, then gives its open references what they are named after.</summary>
    public void Fill(object target, ContentElement element, SceneObject? own)
    {
        var type = AuthoredType.Of(target.GetType());
        foreach (var attribute in element.Attributes)
        {
            if (FindMember(type, attribute.Name, attribute.Line) is { } member) SetFromText(target, member, attribute.Value, new Site(own, attribute.Line));
        }

        foreach (var child in element.Children)
        {
            if (FindMember(type, child.Name, child.Line) is not { } member) continue;
            if (TryReadElement(member.Type, child, member.IsShorthand ? null : member.Get(target), new Site(own, child.Line), Label(type, member), out object? value))
                Set(target, member, value, child.Line);
        }

        if (element.Text.Length > 0) file.Report(element.Line, $"{element} can't hold the text \"{element.Text}\".");
        FillOpenReferences(target, type, own, element.Line);
        if (target is ISelfCheck check) m_checks.Add((check, element.Line));
    }

    void SetFromText(object target, AuthoredMember member, string text, Site site)
    {
        object? current = IsEvent(member.Type) ? member.Get(target) : null;
        if (TryReadText(member.Type, text, current, site, Label(AuthoredType.Of(target.GetType()), member), out object? value)) Set(target, member, value, site.Line);
    }

    void Set(object target, AuthoredMember member, object? value, int line)
    {
        try { member.Set(target, value); }
        catch (Exception e) { file.Report(line, $"{target.GetType().Name} refuses its {member.ContentName}: {e.Message}"); }
    }

    AuthoredMember? FindMember(AuthoredType type, string name, int line)
    {
        var member = type.Find(name);
        if (member == null) file.Report(line, $"{type.Type.Name} has no field \"{name}\"{Suggestion.For(name, type.Members.Select(static m => m.ContentName))}");
        return member;
    }

    static string Label(AuthoredType type, AuthoredMember member) => $"{type.Type.Name}.{member.ContentName}";

    /// <summary>Where a value is written: its line, and the object from which names are looked up.</summary>
    readonly record struct Site(SceneObject? Own, int Line);
}
