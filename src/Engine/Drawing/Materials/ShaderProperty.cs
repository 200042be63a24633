using System.Collections.Concurrent;

namespace Engine.Drawing;

/// <summary>The name of a value that shaders read, such as "_Color", as a number. Look it up once and keep it.</summary>
public readonly record struct ShaderProperty
{
    static readonly ConcurrentDictionary<string, int> s_ids = new();
    static int s_lastId;

    public ShaderProperty(string name) => Id = s_ids.GetOrAdd(name, static _ => Interlocked.Increment(ref s_lastId));

    public int Id { get; }
}
