/*
 * Keeps settings as strings in a dictionary that lasts only as long as this instance; keys match
 * by exact ordinal comparison, so case matters.
 */
using System.Diagnostics.CodeAnalysis;

namespace Foundation;

/// <summary>In-memory settings. Queried last, so that it also holds the defaults.</summary>
sealed class RuntimeConfigRepository : IConfigReader, IConfigWriter
{
    readonly Dictionary<string, string> m_values = new(64, StringComparer.Ordinal);

    public int Order => 10;

    public ConfigFlags RequiredFlags => ConfigFlags.None;

    public ConfigFlags RequiredReadFlags => ConfigFlags.None;

    public void GetKeys(List<string> keys) => keys.AddRange(m_values.Keys);

    public bool TryRead(string key, [NotNullWhen(true)] out string? value) => m_values.TryGetValue(key, out value);

    public bool KeyExists(string key) => m_values.ContainsKey(key);

    /// <summary>
    /// Adds the key or overwrites its value; the flags are neither checked nor stored.
    /// </summary>
    public void Write(string key, string value, ConfigFlags flags) => m_values[key] = value;

    public void Delete(string key) => m_values.Remove(key);
}
