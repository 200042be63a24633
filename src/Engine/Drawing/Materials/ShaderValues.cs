using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Values for shaders by their names: those of a material, of one renderer, or of all shaders.</summary>
public sealed class ShaderValues
{
    /// <summary>What every material falls back on.</summary>
    public static readonly ShaderValues Global = new();

    readonly List<Entry> m_entries = [];

    /// <summary>Incremented by every change, so that a cached copy can tell that it is stale.</summary>
    internal int Version { get; private set; }

    internal bool IsEmpty => m_entries.Count == 0;

    public bool Has(ShaderProperty property) => IndexOf(property) >= 0;

    /// <summary>0 if it was never set.</summary>
    public float GetFloat(ShaderProperty property) => GetVector(property).X;

    public Vector4 GetVector(ShaderProperty property) => TryGet(property, out var value) ? value : default;

    /// <summary>White if it was never set.</summary>
    public Color GetColor(ShaderProperty property) => TryGet(property, out var value) ? Color.FromVector4(value) : Color.White;

    public Texture? GetTexture(ShaderProperty property) => IndexOf(property) is var i and >= 0 ? m_entries[i].Texture : null;

    public void Set(ShaderProperty property, float value) => Set(property, new Vector4(value, 0, 0, 0), null);

    public void Set(ShaderProperty property, Vector4 value) => Set(property, value, null);

    public void Set(ShaderProperty property, Color value) => Set(property, value.ToVector4(), null);

    public void Set(ShaderProperty property, Texture? value) => Set(property, default, value);

    public void Remove(ShaderProperty property)
    {
        int i = IndexOf(property);
        if (i < 0) return;
        m_entries.RemoveAt(i);
        Version++;
    }

    public void Clear()
    {
        if (m_entries.Count == 0) return;
        m_entries.Clear();
        Version++;
    }

    /// <summary>Takes over all values of another, keeping those that it lacks.</summary>
    public void CopyFrom(ShaderValues other)
    {
        foreach (var entry in other.m_entries) Set(entry.Property, entry.Value, entry.Texture);
    }

    internal bool TryGet(ShaderProperty property, out Vector4 value)
    {
        int i = IndexOf(property);
        value = i >= 0 ? m_entries[i].Value : default;
        return i >= 0;
    }

    void Set(ShaderProperty property, Vector4 value, Texture? texture)
    {
        var entry = new Entry(property, value, texture);
        int i = IndexOf(property);
        if (i < 0) m_entries.Add(entry);
        else if (m_entries[i].Value != value || !ReferenceEquals(m_entries[i].Texture, texture)) m_entries[i] = entry;
        else return;
        Version++;
    }

    /// <summary>There are a dozen at most, so a linear search beats a dictionary.</summary>
    int IndexOf(ShaderProperty property)
    {
        for (int i = 0; i < m_entries.Count; i++)
        {
            if (m_entries[i].Property == property) return i;
        }

        return -1;
    }

    readonly record struct Entry(ShaderProperty Property, Vector4 Value, Texture? Texture);
}
