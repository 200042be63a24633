using System.Collections;
using Engine.Assets;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Reads lists, arrays and dictionaries, written inline or as elements.</summary>
sealed partial class ContentBuilder
{
    /// <summary>Null if the type is no list.</summary>
    static Type? ElementType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;

    static (Type Key, Type Value)? DictionaryTypes(Type type) =>
        type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>)
        && type.GetGenericArguments() is [var key, var value]
            ? (key, value)
            : null;

    static object MakeList(Type type, Type itemType, List<object?> items)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(itemType, items.Count);
            for (int i = 0; i < items.Count; i++) array.SetValue(items[i], i);
            return array;
        }

        var list = (IList)Activator.CreateInstance(type)!;
        foreach (object? item in items) list.Add(item);
        return list;
    }

    /// <summary>
    /// "1, 2, 3", and for assets and templates also "boosters/*" and "features/*/settings". A bad item is reported and left out.
    /// </summary>
    bool TryReadList(Type type, Type itemType, string text, Site site, out object? value)
    {
        string[] texts = text.Split(',', StringSplitOptions.TrimEntries);
        if (itemType.IsAssignableTo(typeof(EngineObject)) || itemType.IsAssignableTo(typeof(AssetReference)))
            texts = [.. texts.SelectMany(FilesOf)];
        var items = new List<object?>(texts.Length);
        foreach (string part in texts)
        {
            if (TryReadText(itemType, part, null, site, out object? item)) items.Add(item);
        }

        value = MakeList(type, itemType, items);
        return true;
    }

    /// <summary>A pattern stands for all files that fit it but this one.</summary>
    IEnumerable<string> FilesOf(string path) => path.Contains('*')
        ? ContentFiles.Match(path, ".xml").Where(other => other != file.Path).Select(static other => other[..^".xml".Length])
        : [path];

    object ReadItems(Type type, Type itemType, ContentElement element, Site site)
    {
        var items = new List<object?>(element.Children.Count);
        foreach (var child in element.Children)
        {
            if (TryReadItem(itemType, child, site, out object? item)) items.Add(item);
        }

        return MakeList(type, itemType, items);
    }

    /// <summary>"coins: 3, gems: 5".</summary>
    bool TryReadPairs(Type type, Type keyType, Type valueType, string text, Site site, out object? value)
    {
        var pairs = (IDictionary)Activator.CreateInstance(type)!;
        value = pairs;
        foreach (string pair in text.Split(',', StringSplitOptions.TrimEntries))
        {
            int colon = pair.IndexOf(':');
            if (colon < 0)
            {
                Report(site, $"has \"{pair}\", but should be pairs such as \"coins: 3, gems: 5\".");
                continue;
            }

            if (TryReadText(keyType, pair[..colon].Trim(), null, site, out object? key)
                && TryReadText(valueType, pair[(colon + 1)..].Trim(), null, site, out object? item)) Add(pairs, key!, item, site);
        }

        return true;
    }

    /// <summary>Elements as in a list, each with a key.</summary>
    IDictionary ReadEntries(Type type, Type keyType, Type valueType, ContentElement element, Site site)
    {
        var pairs = (IDictionary)Activator.CreateInstance(type)!;
        foreach (var child in element.Children)
        {
            site = site with { Line = child.Line };
            if (child["key"] is not { } keyText)
            {
                file.Report(child.Line, $"{child} needs a key, as in <{child.Name} key=\"...\"/>.");
                continue;
            }

            // The key belongs to the dictionary; the rest is the value's.
            child.Attributes.RemoveAll(static a => a.Name == "key");
            if (TryReadText(keyType, keyText, null, site, out object? key)
                && TryReadItem(valueType, child, site, out object? item))
            {
                Add(pairs, key!, item, site);
            }
        }

        return pairs;
    }

    void Add(IDictionary pairs, object key, object? value, Site site)
    {
        if (pairs.Contains(key)) Report(site, $"has two entries \"{key}\".");
        else pairs.Add(key, value);
    }
}
