using Engine.Objects;

namespace Engine.Content;

/// <summary>The first pass: objects, used templates, and the components on them.</summary>
sealed partial class ContentBuilder
{
    const string SceneElement = "Scene";
    const string ObjectElement = "Object";
    const string UseElement = "Use";
    const string PartElement = "Part";

    SceneObject? BuildObject(ContentElement element, SceneObject? parent)
    {
        SceneObject? o = null;
        if (element.Name == ObjectElement) o = SceneObject.CreateTemplate(ObjectElement);
        else if (element.Name == UseElement) o = CloneTemplate(element);
        else file.Report(element.Line, $"{element} can't stand here; expected <{ObjectElement}> or <{UseElement}>.");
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
        if (path.Length == 0) file.Report(element.Line, $"{element} needs the path of a template, as in template=\"ui/Button\".");
        else if (AuthoredFiles.IsBeingRead(path)) file.Report(element.Line, $"The template \"{path}\" uses itself.");
        else if (FindAsset(typeof(SceneObject), path, site) is SceneObject template) return template.CloneAsTemplate();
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

        if (element.Text.Length > 0) file.Report(element.Line, $"{element} can't hold the text \"{element.Text}\".");

        // A reference that a template left unresolved may match a child that was added here.
        if (o.ChildCount > childCount && element.Name != ObjectElement) m_values.Add(() => BindBelow(o));
    }

    /// <summary>A new component, or the one that a template brought along.</summary>
    void BuildComponent(SceneObject o, ContentElement parent, ContentElement element)
    {
        if (FindClass(element, typeof(Component), "component") is not { } type) return;
        var component = parent.Name == ObjectElement ? null : Existing(o, type, IndexAmongEquals(parent, element));
        if (component == null) component = o.Add(type);
        m_values.Add(() => Fill(component, element, o));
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
            file.Report(line, $"{owner.Name} has no part \"{path}\"{Suggestion.For(path, ObjectSearch.NamesBelow(owner))}");
        return part;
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
