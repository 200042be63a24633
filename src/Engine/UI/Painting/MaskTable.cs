using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Logging;
using Engine.Maths;

namespace Engine.UI.Painting;

/// <summary>
/// The masks that clip a sheet's graphics. Each entry refers to its enclosing mask, so a graphic needs only one index; 0 is none.
/// </summary>
sealed class MaskTable
{
    public const int MaxTextures = 2;

    readonly List<MaskEntry> m_entries = [];
    readonly List<Area> m_bounds = [];
    readonly List<(int Clip, bool Outside, int Mask)> m_known = [];
    readonly Texture?[] m_textures = new Texture?[MaxTextures];
    int m_textureCount;

    public ReadOnlySpan<MaskEntry> Entries => CollectionsMarshal.AsSpan(m_entries);

    public ReadOnlySpan<Texture?> Textures => m_textures;

    public void Clear()
    {
        m_entries.Clear();
        m_bounds.Clear();
        m_known.Clear();
        Array.Clear(m_textures);
        m_textureCount = 0;
    }

    /// <summary>The number of the mask that stands for a clip and all those around it.</summary>
    public int Find(List<(Clip Clip, int Parent)> clips, int clip, MaskSide side)
    {
        if (clip == 0 || side == MaskSide.Unmasked) return 0;
        bool outside = side == MaskSide.Outside;
        foreach (var known in m_known)
        {
            if (known.Clip == clip && known.Outside == outside) return known.Mask;
        }

        int parent = Find(clips, clips[clip - 1].Parent, MaskSide.Inside);
        if (m_entries.Count == MaskEntry.MaxCount)
        {
            EngineLog.Warning($"More than {MaskEntry.MaxCount} masks show at a time; {clips[clip - 1].Clip} is left out.");
            return parent;
        }

        m_known.Add((clip, outside, Add(clips[clip - 1].Clip, parent, outside)));
        return m_entries.Count;
    }

    /// <summary>False if what covers an area, seen along z, lies wholly beside a mask or one of those around it.</summary>
    public bool MayShow(int mask, Area area)
    {
        for (; mask != 0; mask = (int)m_entries[mask - 1].Links.X)
        {
            if (m_entries[mask - 1].Links.Z == 0 && !m_bounds[mask - 1].Overlaps(area)) return false;
        }

        return true;
    }

    /// <summary>Whether a mask, or one of those around it, takes its shape from a picture.</summary>
    public bool HasShape(int mask)
    {
        for (; mask != 0; mask = (int)m_entries[mask - 1].Links.X)
        {
            if (m_entries[mask - 1].Links.Y >= 0) return true;
        }

        return false;
    }

    int Add(Clip clip, int parent, bool outside)
    {
        var area = clip.Area;
        var entry = new MaskEntry { Shape = new Vector4(area.Size / 2, 0, 0) };
        entry.SetPlace(clip.Owner.WorldToLocal, area.Center);
        var texture = clip.Describe(ref entry);
        entry.Links = new Vector4(parent, texture != null ? SlotOf(texture) : -1, outside ? 1 : 0, entry.Links.W);
        m_entries.Add(entry);
        m_bounds.Add(BoundsOf(clip, area));
        return m_entries.Count;
    }

    int SlotOf(Texture texture)
    {
        for (int i = 0; i < m_textureCount; i++)
        {
            if (ReferenceEquals(m_textures[i], texture)) return i;
        }

        if (m_textureCount == MaxTextures)
        {
            EngineLog.Warning($"The masks of one canvas come from more than {MaxTextures} textures; "
                + $"the shape from {texture} is left out.");
            return -1;
        }

        m_textures[m_textureCount] = texture;
        return m_textureCount++;
    }

    static Area BoundsOf(Clip clip, Area area)
    {
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        for (int i = 0; i < 4; i++)
        {
            var corner = clip.Owner.ToWorld(new Vector3(area.At(new Vector2(i & 1, i >> 1)), 0));
            min = Vector2.Min(min, new Vector2(corner.X, corner.Y));
            max = Vector2.Max(max, new Vector2(corner.X, corner.Y));
        }

        return Area.Between(min, max);
    }
}
