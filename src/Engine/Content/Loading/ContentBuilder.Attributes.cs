using System.Numerics;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Reads the attributes of objects; on a used template, also those that set fields of its components.</summary>
sealed partial class ContentBuilder
{
    static readonly string[] s_objectAttributes = ["name", "active", "layer", "tag", "position", "rotation", "scale"];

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
                file.Report(attribute.Line, $"{ObjectElement} has no field \"{name}\"{Suggestion.For(name, s_objectAttributes)}");
                break;
            default: ChangeField(o, attribute); break;
        }
    }

    T? Read<T>(SceneObject o, ContentAttribute attribute) where T : struct
    {
        var site = new Site(o, attribute.Line, ObjectElement, attribute.Name);
        return TryReadText(typeof(T), attribute.Value, null, site, out object? value) ? (T)value! : null;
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
            m_values.Add(() => SetFromText(component, member, attribute, component.Owner));
            return;
        }

        var known = components.SelectMany(static c => AuthoredType.Of(c.GetType()).Members).Select(static m => m.ContentName);
        file.Report(attribute.Line, $"Nothing in {part.Name} has a field \"{field}\"{Suggestion.For(field, known)}");
    }

    void SetTag(SceneObject o, ContentAttribute attribute)
    {
        string tag = o.Tag = attribute.Value;
        if (tag.Length > 0 && !Tags.IsKnown(tag))
            file.Report(attribute.Line, $"There is no tag \"{tag}\"{Suggestion.For(tag, Tags.All)}");
    }

    void SetLayer(SceneObject o, ContentAttribute attribute)
    {
        if (Layers.TryFind(attribute.Value, out int layer)) SetLayerBelow(o, layer);
        else file.Report(
            attribute.Line, $"There is no layer \"{attribute.Value}\"{Suggestion.For(attribute.Value, Layers.Names)}");
    }

    static void SetLayerBelow(SceneObject o, int layer)
    {
        o.Layer = layer;
        foreach (var child in o.Children) SetLayerBelow(child, layer);
    }
}
