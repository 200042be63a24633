using System.Numerics;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Builds what one content file describes, in two passes: first the tree of objects and components, then their values,
/// which may refer to anything in that tree. A mistake is reported, and the rest is built all the same.
/// </summary>
sealed class ContentBuilder
{
    const string SceneElement = "Scene";
    const string ObjectElement = "Object";
    const string UseElement = "Use";
    const string PartElement = "Part";

    static readonly string[] s_objectAttributes = ["name", "active", "layer", "tag", "position", "rotation", "scale"];

    readonly ContentFile m_file;

    /// <summary>The top objects of the file: one for a template, any number for a scene.</summary>
    readonly List<SceneObject> m_roots = [];

    /// <summary>What the second pass has to do, in the order of the file.</summary>
    readonly List<Action> m_values = [];

    readonly ReferenceFinder m_references;
    readonly ValueReader m_reader;

    public ContentBuilder(ContentFile file)
    {
        m_file = file;
        m_references = new ReferenceFinder(file, m_roots);
        m_reader = new ValueReader(file, m_references);
    }

    /// <summary>The top objects of a scene, not yet in any.</summary>
    public IReadOnlyList<SceneObject> BuildScene()
    {
        var root = m_file.Root!;
        if (root.Name != SceneElement) m_file.Report(root.Line, $"A scene starts with <{SceneElement}>, not {root}.");
        foreach (var attribute in root.Attributes)
            m_file.Report(attribute.Line, $"{SceneElement} has no field \"{attribute.Name}\".");
        foreach (var child in root.Children) BuildObject(child, null);
        FillIn();
        return m_roots;
    }

    /// <summary>The tree of a template; the values follow with <see cref="FillIn"/>.</summary>
    public SceneObject? BuildTemplate(string defaultName)
    {
        var root = BuildObject(m_file.Root!, null);
        if (root != null && m_file.Root!["name"] == null && m_file.Root.Name == ObjectElement) root.Name = defaultName;
        return root;
    }

    public void FillIn()
    {
        foreach (var fill in m_values) fill();
        m_reader.CheckFilled();
    }

    /// <summary>The data asset that the file is about, still without its values.</summary>
    public DataAsset? CreateAsset()
    {
        var type = m_reader.FindClass(m_file.Root!, typeof(DataAsset), "data asset");
        return type != null ? (DataAsset)Activator.CreateInstance(type, nonPublic: true)! : null;
    }

    /// <summary>A file that holds nothing but a curve, a gradient or the like. Null if it is something else.</summary>
    public object? ReadPlainValue(Type wanted)
    {
        var root = m_file.Root!;
        if (root.Name != wanted.Name || TextFormats.For(wanted) == null) return null;
        return m_reader.TryReadElement(wanted, root, null, new Site(null, root.Line, "File", wanted.Name), out object? value)
            ? value
            : null;
    }

    /// <summary>Reads the values of a data asset.</summary>
    public void Fill(DataAsset asset)
    {
        m_reader.Fill(asset, m_file.Root!, null);
        AuthoredFiles.Finish(asset);
        m_reader.CheckFilled();
    }

    SceneObject? BuildObject(ContentElement element, SceneObject? parent)
    {
        SceneObject? o = null;
        if (element.Name == ObjectElement) o = SceneObject.CreateTemplate(ObjectElement);
        else if (element.Name == UseElement) o = CloneTemplate(element);
        else m_file.Report(element.Line, $"{element} can't stand here; expected <{ObjectElement}> or <{UseElement}>.");
        if (o == null) return null;

        if (parent == null) m_roots.Add(o);
        else
        {
            o.SetParent(parent, keepWorldPlace: false);
            if (element.Name == ObjectElement) o.Layer = parent.Layer;
        }

        BuildInside(o, element);
        return o;
    }

    SceneObject? CloneTemplate(ContentElement element)
    {
        string path = element["template"] ?? "";
        var site = new Site(null, element.Line, UseElement, "template");
        if (path.Length == 0)
            m_file.Report(element.Line, $"{element} needs the path of a template, as in template=\"ui/Button\".");
        else if (AuthoredFiles.IsBeingRead(path))
            m_file.Report(element.Line, $"The template \"{path}\" uses itself.");
        else if (m_references.FindAsset(typeof(SceneObject), path, site) is SceneObject template)
            return template.CloneAsTemplate();
        return null;
    }

    /// <summary>What an Object, a Use and a Part share: the object's own values, its components and its children.</summary>
    void BuildInside(SceneObject o, ContentElement element)
    {
        foreach (var attribute in element.Attributes) ReadObjectAttribute(o, element, attribute);
        int childCount = o.ChildCount;
        foreach (var child in element.Children)
        {
            if (child.Name is ObjectElement or UseElement) BuildObject(child, o);
            else if (child.Name == PartElement) BuildPart(o, child);
            else BuildComponent(o, element, child);
        }

        if (element.Text.Length > 0) m_file.Report(element.Line, $"{element} can't hold the text \"{element.Text}\".");

        // A reference that a template left unresolved may match a child that was added here.
        if (o.ChildCount > childCount && element.Name != ObjectElement) m_values.Add(() => ValueReader.BindBelow(o));
    }

    /// <summary>A new component, or the one that a template brought along.</summary>
    void BuildComponent(SceneObject o, ContentElement parent, ContentElement element)
    {
        if (m_reader.FindClass(element, typeof(Component), "component") is not { } type) return;
        var component = parent.Name == ObjectElement ? null : Existing(o, type, IndexAmongEquals(parent, element));
        if (component == null) component = o.Add(type);
        m_values.Add(() => m_reader.Fill(component, element, o));
    }

    /// <summary>A change to an object that came with a template.</summary>
    void BuildPart(SceneObject owner, ContentElement element)
    {
        var part = FindPart(owner, element["name"] ?? "", element.Line);
        if (part != null) BuildInside(part, element);
    }

    SceneObject? FindPart(SceneObject owner, string path, int line)
    {
        var part = ObjectSearch.Below(owner, path, typeof(SceneObject)) as SceneObject;
        if (part == null)
            m_file.Report(line, $"{owner.Name} has no part \"{path}\"{Suggestion.For(path, ObjectSearch.NamesBelow(owner))}");
        return part;
    }

    void ReadObjectAttribute(SceneObject o, ContentElement element, ContentAttribute attribute)
    {
        switch (attribute.Name)
        {
            case "name" when element.Name == PartElement: break;
            case "template" when element.Name == UseElement: break;
            case "name": o.Name = attribute.Value; break;
            case "tag": SetTag(o, attribute); break;
            case "layer": SetLayer(o, attribute); break;
            case "active": if (Read<bool>(o, attribute) is { } active) o.SetActive(active); break;
            case "position": if (Read<Vector3>(o, attribute) is { } position) o.LocalPosition = position; break;
            case "rotation": if (Read<Quaternion>(o, attribute) is { } rotation) o.LocalRotation = rotation; break;
            case "scale": if (Read<Vector3>(o, attribute) is { } scale) o.LocalScale = scale; break;
            case var name when element.Name == ObjectElement:
                m_file.Report(
                    attribute.Line, $"{ObjectElement} has no field \"{name}\"{Suggestion.For(name, s_objectAttributes)}");
                break;
            default: ChangeField(o, attribute); break;
        }
    }

    T? Read<T>(SceneObject o, ContentAttribute attribute) where T : struct
    {
        var site = new Site(o, attribute.Line, ObjectElement, attribute.Name);
        return m_reader.TryReadText(typeof(T), attribute.Value, null, site, out object? value) ? (T)value! : null;
    }

    /// <summary>
    /// A field of the used template by its name: that of the first component that has one, the topmost object first.
    /// "Title.text" looks only at and below the object named Title.
    /// </summary>
    void ChangeField(SceneObject o, ContentAttribute attribute)
    {
        int dot = attribute.Name.LastIndexOf('.');
        string field = attribute.Name[(dot + 1)..];
        var part = dot < 0 ? o : FindPart(o, attribute.Name[..dot].Replace('.', '/'), attribute.Line);
        if (part == null) return;
        var components = part.GetAllBelow<Component>(includeInactive: true);
        foreach (var component in components)
        {
            if (AuthoredType.Of(component.GetType()).Find(field) is not { } member) continue;
            m_values.Add(() => m_reader.SetFromText(component, member, attribute, component.Owner));
            return;
        }

        var known = components.SelectMany(static c => AuthoredType.Of(c.GetType()).Members).Select(static m => m.ContentName);
        m_file.Report(attribute.Line, $"Nothing in {part.Name} has a field \"{field}\"{Suggestion.For(field, known)}");
    }

    void SetTag(SceneObject o, ContentAttribute attribute)
    {
        string tag = o.Tag = attribute.Value;
        if (tag.Length > 0 && !Tags.IsKnown(tag))
            m_file.Report(attribute.Line, $"There is no tag \"{tag}\"{Suggestion.For(tag, Tags.All)}");
    }

    void SetLayer(SceneObject o, ContentAttribute attribute)
    {
        if (Layers.TryFind(attribute.Value, out int layer)) SetLayerBelow(o, layer);
        else m_file.Report(
            attribute.Line, $"There is no layer \"{attribute.Value}\"{Suggestion.For(attribute.Value, Layers.Names)}");
    }

    static void SetLayerBelow(SceneObject o, int layer)
    {
        o.Layer = layer;
        foreach (var child in o.Children) SetLayerBelow(child, layer);
    }

    /// <summary>The second BoxCollider that is written changes the second one that is there.</summary>
    static int IndexAmongEquals(ContentElement parent, ContentElement element)
    {
        int index = 0;
        foreach (var child in parent.Children)
        {
            if (ReferenceEquals(child, element)) break;
            if (child.Name == element.Name) index++;
        }

        return index;
    }

    static Component? Existing(SceneObject o, Type type, int index)
    {
        foreach (var component in o.Components)
        {
            if (component.GetType() == type && index-- == 0) return component;
        }

        return null;
    }
}
