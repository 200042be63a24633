using System.Collections.Concurrent;

namespace Engine.Drawing;

/// <summary>The numeric id of a shader property's name, such as "_Color". Look it up once and cache it.</summary>
public readonly record struct ShaderProperty
{
    static readonly ConcurrentDictionary<string, int> s_ids = new();
    static int s_lastId;

    public ShaderProperty(string name) => Id = s_ids.GetOrAdd(name, static _ => Interlocked.Increment(ref s_lastId));

    public int Id { get; }
}
