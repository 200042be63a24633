using System.Collections.Concurrent;

namespace Engine.Device;

/// <summary>Forgets everything at the end of the process.</summary>
public sealed class MemorySecureStore : ISecureStore
{
    readonly ConcurrentDictionary<string, string> m_values = new();

    public string? Get(string key) => m_values.GetValueOrDefault(key);

    public bool Set(string key, string value)
    {
        m_values[key] = value;
        return true;
    }

    public bool Delete(string key) => m_values.TryRemove(key, out _);
}
