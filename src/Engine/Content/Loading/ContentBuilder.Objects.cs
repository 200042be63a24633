using System.Numerics;
using Engine.Objects;

namespace Engine.Content;

/// <summary>The first pass: objects, used templates, and the components on them.</summary>
sealed partial class ContentBuilder
{
    const string SceneElement = "Scene";
    const string ObjectElement = "Object";
    const string UseElement = "Use";
    const string PartElement = "Part";

    static readonly string[] s_objectAttributes = ["name", "active", "layer", "tag", "position", "rotation", "scale"];

    SceneObject? BuildObject(ContentElement element, SceneObject? parent)
    {
        SceneObject? o;
        if (element.Name == ObjectElement) o = SceneObject.CreateTemplate(element["name"] ?? ObjectElement);
        else if (element.Name == UseElement) o = BuildUse(element);
        else
        {
            file.Report(element.Line, $"{element} can't stand here; expected <{ObjectElement}> or <{UseElement}>.");
            return null;
        }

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

    SceneObject? BuildUse(ContentElement element)
    {
        if (element["template"] is not { } path)
        {
            file.Report(element.Line, $"{element} needs the path of a template, as in template=\"ui/Button\".");
            return null;
        }

        if (AuthoredFiles.IsBeingRead(path))
        {
            file.Report(element.Line, $"The template \"{path}\" uses itself.");
            return null;
        }

        var template = FindTemplate(path, element.Line);
        return template != null ? template.CloneAsTemplate() : null;
    }

    /// <summary>What an Object, a Use and a Part have in common: the object's own values, its components and its children.</summary>
    void BuildInside(SceneObject o, ContentElement element)
    {
        foreach (var attribute in element.Attributes) ReadObjectAttribute(o, element, attribute);
        bool hasNewObjects = false;
        var met = new Dictionary<Type, int>();
        foreach (var child in element.Children)
        {
            if (child.Name == PartElement) BuildPart(o, child);
            else if (child.Name is ObjectElement or UseElement)
            {
                BuildObject(child, o);
                hasNewObjects = true;
            }
            else if (FindClass(child, typeof(Component), "component") is { } type)
            {
                int index = met[type] = met.GetValueOrDefault(type) + 1;
                var component = element.Name == ObjectElement ? null : Existing(o, type, index);
                if (component == null) component = o.Add(type);
                m_values.Add(() => Fill(component, child, o));
            }
        }

        if (element.Text.Length > 0) file.Report(element.Line, $"{element} can't hold the text \"{element.Text}\".");

        // What a template left open may be named after something that was added here.
        if (hasNewObjects && element.Name != ObjectElement) m_values.Add(() => FillOpenReferencesBelow(o));
    }

    /// <summary>A change to an object that came with a template.</summary>
    void BuildPart(SceneObject owner, ContentElement element)
    {
        string name = element["name"] ?? "";
        var part = ObjectSearch.Below(owner, name, typeof(SceneObject)) as SceneObject;
        if (part != null) BuildInside(part, element);
        else file.Report(element.Line, $"{owner.Name} has no part \"{name}\"{Suggestion.For(name, ObjectSearch.NamesBelow(owner))}");
    }

    void ReadObjectAttribute(SceneObject o, ContentElement element, ContentAttribute attribute)
    {
        var (name, text, line) = attribute;
        switch (name)
        {
            case "name":
                if (element.Name != PartElement) o.Name = text;
                break;
            case "active": if (Read<bool>() is { } active) o.SetActive(active); break;
            case "tag": SetTag(o, text, line); break;
            case "layer": SetLayer(o, text, line); break;
            case "position": if (Read<Vector3>() is { } position) o.LocalPosition = position; break;
            case "rotation": if (Read<Quaternion>() is { } rotation) o.LocalRotation = rotation; break;
            case "scale": if (Read<Vector3>() is { } scale) o.LocalScale = scale; break;
            case "template" when element.Name == UseElement: break;
            default:
                if (element.Name == ObjectElement) file.Report(line, $"{ObjectElement} has no field \"{name}\"{Suggestion.For(name, s_objectAttributes)}");
                else OverrideField(o, attribute);
                break;
        }

        T? Read<T>() where T : struct => TryReadText(typeof(T), text, null, new Site(o, line), $"{element.Name}.{name}", out object? value) ? (T)value! : null;
    }

    /// <summary>A field of the used template by its name alone: that of the first component that has one, the topmost object first.</summary>
    void OverrideField(SceneObject o, ContentAttribute attribute)
    {
        var components = o.GetAllBelow<Component>(includeInactive: true);
        foreach (var component in components)
        {
            if (AuthoredType.Of(component.GetType()).Find(attribute.Name) is not { } member) continue;
            m_values.Add(() => SetFromText(component, member, attribute.Value, new Site(component.Owner, attribute.Line)));
            return;
        }

        var known = components.SelectMany(static c => AuthoredType.Of(c.GetType()).Members).Select(static m => m.ContentName);
        file.Report(attribute.Line, $"Nothing in {o.Name} has a field \"{attribute.Name}\"{Suggestion.For(attribute.Name, known)}");
    }

    void SetTag(SceneObject o, string tag, int line)
    {
        o.Tag = tag;
        if (tag.Length > 0 && !Tags.IsKnown(tag)) file.Report(line, $"There is no tag \"{tag}\"{Suggestion.For(tag, Tags.All)}");
    }

    void SetLayer(SceneObject o, string name, int line)
    {
        if (!Layers.TryFind(name, out int layer)) file.Report(line, $"There is no layer \"{name}\"{Suggestion.For(name, Layers.Names)}");
        else SetLayerBelow(o, layer);
    }

    static void SetLayerBelow(SceneObject o, int layer)
    {
        o.Layer = layer;
        foreach (var child in o.Children) SetLayerBelow(child, layer);
    }

    static Component? Existing(SceneObject o, Type type, int index)
    {
        foreach (var component in o.Components)
        {
            if (component.GetType() == type && --index == 0) return component;
        }

        return null;
    }

    /// <summary>The class that an element names, if it can stand where the base class is wanted.</summary>
    Type? FindClass(ContentElement element, Type baseType, string kind)
    {
        var found = ContentTypes.Find(element.Name, baseType);
        if (found.Count == 1) return found[0];
        file.Report(element.Line, found.Count == 0
            ? $"There is no {kind} \"{element.Name}\"{Suggestion.For(element.Name, ContentTypes.NamesFor(baseType))}"
            : $"\"{element.Name}\" could be {string.Join(" or ", found.Select(static t => t.FullName))}; write more of the name.");
        return null;
    }
}
