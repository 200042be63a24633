using System.Collections.Concurrent;

namespace Engine.Device;

/// <summary>An in-memory secure store; its values are lost when the process ends.</summary>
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
