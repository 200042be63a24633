using System.Collections;
using System.Reflection;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Reads the values of fields, from the text of an attribute or from an element of their own.</summary>
sealed partial class ContentBuilder
{
    const string ItemElement = "Item";

    /// <param name="current">The value that the field has already, for those that are filled rather than replaced.</param>
    /// <param name="label">The class and field, for messages.</param>
    bool TryReadText(Type type, string text, object? current, Site site, string label, out object? value)
    {
        value = null;
        var format = TextFormats.For(type);
        if (format != null && (value = format.Parse(text)) != null) return true;
        if (text.Length == 0 && (!type.IsValueType || Nullable.GetUnderlyingType(type) != null)) return true;
        if (format != null && (type.IsValueType || !HasFile(text)))
        {
            file.Report(site.Line, $"{label} is \"{text}\", but should be {format.Expected}.");
            return false;
        }

        if (ElementType(type) is { } itemType) return TryReadList(type, itemType, text.Split(',', StringSplitOptions.TrimEntries), site, label, out value);
        if (DictionaryTypes(type) is var (keyType, valueType)) return TryReadPairs(type, keyType, valueType, text, site, label, out value);
        if (IsEvent(type)) return TryReadEvent(type, text, current, site, label, out value);
        return TryReadReference(type, text, site, label, out value);
    }

    bool TryReadElement(Type type, ContentElement element, object? current, Site site, string label, out object? value)
    {
        value = null;
        bool isPlain = element.Attributes.Count == 0 && element.Children.Count == 0;
        if (isPlain && (element.Text.Length > 0 || TextFormats.For(type) != null)) return TryReadText(type, element.Text, current, site, label, out value);
        if (ElementType(type) is { } itemType)
        {
            var items = new List<object?>();
            foreach (var child in element.Children)
            {
                if (TryReadItem(itemType, child, site, label, out object? item)) items.Add(item);
            }

            value = MakeList(type, itemType, items);
            return true;
        }

        if (DictionaryTypes(type) is var (keyType, valueType)) return TryReadEntries(type, keyType, valueType, element, site, label, out value);

        // A field of a base class names the class it holds: <Condition><LevelReached level="3"/></Condition>.
        if (element is { Attributes.Count: 0, Children: [var only] } && AuthoredType.Of(type).Find(only.Name) == null)
            return FindClass(only, type, type.Name) is { } chosen && TryMake(chosen, null, only, site, label, out value);
        return TryMake(type, current, element, site, label, out value);
    }

    /// <summary>An entry of a list: the name of a class that fits, or Item for the list's own type.</summary>
    bool TryReadItem(Type type, ContentElement element, Site site, string label, out object? value)
    {
        value = null;
        site = site with { Line = element.Line };
        if (element.Name == ItemElement) return TryReadElement(type, element, null, site, label, out value);
        return FindClass(element, type, type.Name) is { } chosen && TryMake(chosen, null, element, site, label, out value);
    }

    /// <summary>A record or an asset written in place. What the field holds already is kept and filled.</summary>
    bool TryMake(Type type, object? current, ContentElement element, Site site, string label, out object? value)
    {
        value = current;
        if (current == null || type.IsAssignableTo(typeof(EngineObject)))
        {
            if (type.IsAbstract || type.IsAssignableTo(typeof(Component)) || type == typeof(SceneObject) || TextFormats.For(type) != null
                || (!type.IsValueType && type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) == null))
            {
                file.Report(element.Line, $"{label} can't be written as an element with fields; expected {Expected(type)}.");
                return false;
            }

            value = Activator.CreateInstance(type, nonPublic: true)!;
        }

        Fill(value!, element, site.Own);
        if (value is DataAsset asset) AuthoredFiles.Finish(asset);
        return true;
    }

    bool TryReadList(Type type, Type itemType, string[] texts, Site site, string label, out object? value)
    {
        var items = new List<object?>(texts.Length);
        foreach (string text in texts)
        {
            if (TryReadText(itemType, text, null, site, label, out object? item)) items.Add(item);
        }

        value = MakeList(type, itemType, items);
        return items.Count == texts.Length;
    }

    /// <summary>"coins: 3, gems: 5".</summary>
    bool TryReadPairs(Type type, Type keyType, Type valueType, string text, Site site, string label, out object? value)
    {
        var pairs = (IDictionary)Activator.CreateInstance(type)!;
        value = pairs;
        foreach (string pair in text.Split(',', StringSplitOptions.TrimEntries))
        {
            int colon = pair.IndexOf(':');
            if (colon < 0)
            {
                file.Report(site.Line, $"{label} has \"{pair}\", but should be pairs such as \"coins: 3, gems: 5\".");
                return false;
            }

            if (TryReadText(keyType, pair[..colon].Trim(), null, site, label, out object? key)
                && TryReadText(valueType, pair[(colon + 1)..].Trim(), null, site, label, out object? item)) Add(pairs, key!, item, site.Line, label);
        }

        return true;
    }

    /// <summary>Elements as in a list, each with a key.</summary>
    bool TryReadEntries(Type type, Type keyType, Type valueType, ContentElement element, Site site, string label, out object? value)
    {
        var pairs = (IDictionary)Activator.CreateInstance(type)!;
        value = pairs;
        foreach (var child in element.Children)
        {
            if (child["key"] is not { } keyText)
            {
                file.Report(child.Line, $"{child} needs a key, as in <{child.Name} key=\"...\"/>.");
                continue;
            }

            child.Attributes.RemoveAll(static a => a.Name == "key");
            var place = site with { Line = child.Line };
            if (TryReadText(keyType, keyText, null, place, label, out object? key) && TryReadItem(valueType, child, place, label, out object? item))
                Add(pairs, key!, item, child.Line, label);
        }

        return true;
    }

    void Add(IDictionary pairs, object key, object? value, int line, string label)
    {
        if (pairs.Contains(key)) file.Report(line, $"{label} has two entries \"{key}\".");
        else pairs.Add(key, value);
    }

    static object MakeList(Type type, Type itemType, List<object?> items)
    {
        var list = type.IsArray ? Array.CreateInstance(itemType, items.Count) : (IList)Activator.CreateInstance(type)!;
        for (int i = 0; i < items.Count; i++)
        {
            if (type.IsArray) list[i] = items[i];
            else list.Add(items[i]);
        }

        return list;
    }

    /// <summary>None if the type is no list.</summary>
    static Type? ElementType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;

    static (Type Key, Type Value)? DictionaryTypes(Type type) =>
        type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>) ? (type.GetGenericArguments()[0], type.GetGenericArguments()[1]) : null;
}
