using System.Reflection;
using Engine.Objects;

namespace Engine.Content;

/// <summary>Reads the values of fields, from the text of an attribute or from an element of their own.</summary>
sealed partial class ContentBuilder
{
    const string ItemElement = "Item";

    /// <param name="current">The value that the field has already, for those that are filled rather than replaced.</param>
    bool TryReadText(Type type, string text, object? current, Site site, out object? value)
    {
        value = null;
        var format = TextFormats.For(type);
        if (format != null && (value = format.Parse(text)) != null) return true;
        if (IsEvent(type)) return TryReadEvent(type, text, current, site, out value);
        if (text.Length == 0 && (!type.IsValueType || Nullable.GetUnderlyingType(type) != null)) return true;

        // What can be written in place, such as a curve, may also have a file.
        if (format != null && (type.IsValueType || !HasFile(text)))
        {
            Report(site, $"is \"{text}\", but should be {format.Expected}.");
            return false;
        }

        if (ElementType(type) is { } itemType) return TryReadList(type, itemType, text, site, out value);
        if (DictionaryTypes(type) is var (keyType, valueType))
            return TryReadPairs(type, keyType, valueType, text, site, out value);
        return TryReadReference(type, text, site, out value);
    }

    bool TryReadElement(Type type, ContentElement element, object? current, Site site, out object? value)
    {
        bool isText = element is { Attributes.Count: 0, Children.Count: 0 }
            && (element.Text.Length > 0 || TextFormats.For(type) != null);
        if (isText) return TryReadText(type, element.Text, current, site, out value);
        if (ElementType(type) is { } itemType)
        {
            value = ReadItems(type, itemType, element, site);
            return true;
        }

        if (DictionaryTypes(type) is var (keyType, valueType))
        {
            value = ReadEntries(type, keyType, valueType, element, site);
            return true;
        }

        // A field of a base class names the class it holds: <Condition><LevelReached level="3"/></Condition>.
        if (element is { Attributes.Count: 0, Children: [var only] } && AuthoredType.Of(type).Find(only.Name) == null)
            return TryMakeNamed(type, only, site, out value);
        return TryMake(type, current, element, site, out value);
    }

    /// <summary>An entry of a list: the name of a class that fits, or Item for the list's own type.</summary>
    bool TryReadItem(Type type, ContentElement element, Site site, out object? value) => element.Name == ItemElement
        ? TryReadElement(type, element, null, site with { Line = element.Line }, out value)
        : TryMakeNamed(type, element, site, out value);

    bool TryMakeNamed(Type baseType, ContentElement element, Site site, out object? value)
    {
        value = null;
        return FindClass(element, baseType, baseType.Name) is { } type && TryMake(type, null, element, site, out value);
    }

    /// <summary>A record or an asset written in place. A record that the field holds already is kept and filled.</summary>
    bool TryMake(Type type, object? current, ContentElement element, Site site, out object? value)
    {
        value = current is EngineObject ? null : current;
        if (value == null && !CanBeMade(type))
        {
            file.Report(element.Line, $"{site} can't be written as an element with fields; expected {Expected(type)}.");
            return false;
        }

        value ??= Activator.CreateInstance(type, nonPublic: true)!;
        Fill(value, element, site.Own);
        if (value is DataAsset asset) AuthoredFiles.Finish(asset);
        return true;
    }

    static bool CanBeMade(Type type) =>
        type.IsValueType ? TextFormats.For(type) == null
        : !type.IsAbstract && !IsObjectOrComponent(type) && TextFormats.For(type) == null
            && type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) != null;
}
