using System.Diagnostics.CodeAnalysis;
using Engine.Objects;

namespace Foundation;

/// <summary>Texts by their keys, as an asset.</summary>
public sealed class StringDictionaryAsset : DataAsset
{
    [Authored] Dictionary<string, string> m_dictionary = [];

    public string this[string key]
    {
        get => m_dictionary[key];
        set => m_dictionary[key] = value;
    }

    public bool ContainsKey(string key) => m_dictionary.ContainsKey(key);

    public bool TryGetValue(string key, [NotNullWhen(true)] out string? value) => m_dictionary.TryGetValue(key, out value);
}
