using System.Diagnostics.CodeAnalysis;

namespace Foundation;

/// <summary>
/// Lets a setting hold an object that has no text form: the setting stores the name that the object is mapped to here.
/// </summary>
public sealed class ConfigObjectMapper
{
    readonly Dictionary<ObjectKey, object> m_objects = [];

    public void Add(string key, string objectName, object value) => m_objects[new ObjectKey(key, objectName)] = value;

    public bool TryGetObject<T>(string key, string objectName, [MaybeNullWhen(false)] out T value)
    {
        object? mapped = m_objects.Count == 0 ? null : m_objects.GetValueOrDefault(new ObjectKey(key, objectName));
        value = mapped is T typed ? typed : default;
        return mapped is T;
    }

    /// <summary>The name of this very object, not of an equal one; of several names, the one that it has for the key.</summary>
    public string? GetName(string key, object value)
    {
        string? name = null;
        foreach (var (objectKey, mapped) in m_objects)
        {
            if (!ReferenceEquals(mapped, value)) continue;
            if (objectKey.Key == key) return objectKey.ObjectName;
            name ??= objectKey.ObjectName;
        }
        return name;
    }

    sealed record ObjectKey(string Key, string ObjectName);
}
