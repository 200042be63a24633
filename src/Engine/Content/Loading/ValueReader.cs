using System.Collections;
using System.Reflection;
using Engine.Objects;

namespace Engine.Content;

/// <summary>
/// Reads the values of fields in a content file, from the text of an attribute or from an element of their own. Lists and
/// dictionaries may be written either way.
/// </summary>
sealed class ValueReader
{
    const string ItemElement = "Item";

    readonly ContentFile m_file;
    readonly ReferenceFinder m_references;
    readonly EventReader m_events;
    readonly List<(ISelfCheck Target, int Line)> m_checks = [];

    public ValueReader(ContentFile file, ReferenceFinder references)
    {
        (m_file, m_references) = (file, references);
        m_events = new EventReader(file, this, references);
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

        if (element.Text.Length > 0) m_file.Report(element.Line, $"{element} can't hold the text \"{element.Text}\".");
        FillOpenReferences(target, type, own, element.Line);
        if (target is ISelfCheck check) m_checks.Add((check, element.Line));
    }

    public void SetFromText(object target, AuthoredMember member, ContentAttribute attribute, SceneObject? own)
    {
        var site = new Site(own, attribute.Line, target.GetType().Name, member.Name);
        object? current = EventReader.IsEvent(member.Type) ? member.Get(target) : null;
        if (TryReadText(member.Type, attribute.Value, current, site, out object? value)) Set(target, member, value, site);
    }

    /// <summary>For mistakes that only show once everything has its value.</summary>
    public void CheckFilled()
    {
        foreach (var (target, line) in m_checks) target.FindMistakes(mistake => m_file.Report(line, mistake));
    }

    /// <summary>The class that an element names, if it can stand where the base class is wanted.</summary>
    public Type? FindClass(ContentElement element, Type baseType, string kind)
    {
        var found = ContentTypes.Find(element.Name, baseType);
        if (found.Count == 1) return found[0];
        m_file.Report(element.Line, found.Count == 0
            ? $"There is no {kind} \"{element.Name}\"{Suggestion.For(element.Name, ContentTypes.NamesFor(baseType))}"
            : $"\"{element.Name}\" could be {string.Join(" or ", found.Select(static t => t.FullName))}; "
                + "write more of the name.");
        return null;
    }

    /// <param name="current">The value that the field has already, for those that are filled rather than replaced.</param>
    public bool TryReadText(Type type, string text, object? current, Site site, out object? value)
    {
        value = null;
        var format = TextFormats.For(type);
        if (format != null && (value = format.Parse(text)) != null) return true;
        if (EventReader.IsEvent(type)) return m_events.TryRead(type, text, current, site, out value);
        if (text.Length == 0 && (!type.IsValueType || Nullable.GetUnderlyingType(type) != null)) return true;

        // What can be written in place, such as a curve, may also have a file.
        if (format != null && (type.IsValueType || !ReferenceFinder.HasFile(text)))
        {
            m_file.Report(site, $"is \"{text}\", but should be {format.Expected}.");
            return false;
        }

        if (ElementType(type) is { } itemType) return TryReadList(type, itemType, text, site, out value);
        if (DictionaryTypes(type) is var (keyType, valueType))
            return TryReadPairs(type, keyType, valueType, text, site, out value);
        return m_references.TryFind(type, text, site, out value);
    }

    public bool TryReadElement(Type type, ContentElement element, object? current, Site site, out object? value)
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

    /// <summary>Binds what is still unset on all components of an object and below it.</summary>
    public static void BindBelow(SceneObject o)
    {
        foreach (var component in o.GetAllBelow<Component>(includeInactive: true))
        {
            foreach (var member in AuthoredType.Of(component.GetType()).References)
            {
                if (member.Get(component) == null) BindByName(component, member, component.Owner);
            }
        }
    }

    /// <summary>Binds an unset reference to the object that has the field's name, or to a component on it.</summary>
    static bool BindByName(object target, AuthoredMember member, SceneObject? own)
    {
        if (ReferenceEquals(own, null) || !ReferenceFinder.MayBeInTree(member.Type)) return false;
        object? found = ObjectSearch.ByFieldName(own, member.PlainName, member.Type);
        if (found != null) member.Set(target, found);
        return found != null;
    }

    void Set(object target, AuthoredMember member, object? value, Site site)
    {
        try { member.Set(target, value); }
        catch (Exception e) { m_file.Report(site, $"refuses its value: {e.Message}"); }
    }

    AuthoredMember? FindMember(AuthoredType type, string name, int line)
    {
        var member = type.Find(name);
        if (member == null)
            m_file.Report(line, $"{type.Type.Name} has no field \"{name}\""
                + Suggestion.For(name, type.Members.Select(static m => m.ContentName)));
        return member;
    }

    void FillOpenReferences(object target, AuthoredType type, SceneObject? own, int line)
    {
        foreach (var member in type.References)
        {
            if (member.Get(target) == null && !BindByName(target, member, own) && member.IsRequired)
                FillRequired(target, member, new Site(own, line, type.Type.Name, member.Name));
        }
    }

    /// <summary>Lists start empty; for all else there is nothing to guess.</summary>
    void FillRequired(object target, AuthoredMember member, Site site)
    {
        if (ElementType(member.Type) is { } itemType) member.Set(target, MakeList(member.Type, itemType, []));
        else if (DictionaryTypes(member.Type) != null) member.Set(target, Activator.CreateInstance(member.Type));
        else
        {
            string byName = ReferenceFinder.MayBeInTree(member.Type) ? $", or such an object named \"{member.Name}\" below" : "";
            m_file.Report(site, $"is missing; expected {Expected(member.Type)}{byName}.");
        }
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
            m_file.Report(element.Line, $"{site} can't be written as an element with fields; expected {Expected(type)}.");
            return false;
        }

        value ??= Activator.CreateInstance(type, nonPublic: true)!;
        Fill(value, element, site.Own);
        if (value is DataAsset asset) AuthoredFiles.Finish(asset);
        return true;
    }

    static bool CanBeMade(Type type) =>
        type.IsValueType ? TextFormats.For(type) == null
        : !type.IsAbstract && !ReferenceFinder.IsObjectOrComponent(type) && TextFormats.For(type) == null
            && type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) != null;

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
        ? ContentFiles.Match(path, ".xml").Where(other => other != m_file.Path).Select(static other => other[..^".xml".Length])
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
                m_file.Report(site, $"has \"{pair}\", but should be pairs such as \"coins: 3, gems: 5\".");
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
                m_file.Report(child.Line, $"{child} needs a key, as in <{child.Name} key=\"...\"/>.");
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
        if (pairs.Contains(key)) m_file.Report(site, $"has two entries \"{key}\".");
        else pairs.Add(key, value);
    }

    static string Expected(Type type) =>
        TextFormats.For(type) is { } format ? format.Expected
        : type == typeof(SceneObject) ? "the name of an object"
        : ReferenceFinder.MayBeInTree(type) ? $"the name of an object with a {type.Name}"
        : $"the path of a {type.Name}";
}
