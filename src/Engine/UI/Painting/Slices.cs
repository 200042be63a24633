using System.Runtime.InteropServices;

namespace Engine.UI.Painting;

/// <summary>Cuts a sprite along one axis into its border and a middle that stretches or repeats.</summary>
sealed class Slices
{
    /// <summary>A pattern of tiny tiles would fill the memory; beyond this many, each shows larger.</summary>
    const int MaxTiles = 100;

    readonly List<Slice> m_slices = [];

    public ReadOnlySpan<Slice> All => CollectionsMarshal.AsSpan(m_slices);

    /// <param name="from">Where the sprite begins.</param>
    /// <param name="to">Where it ends.</param>
    /// <param name="low">The length of the border at the beginning.</param>
    /// <param name="high">The length of the border at the end.</param>
    /// <param name="textureFrom">The place in the texture at which the sprite begins.</param>
    /// <param name="textureTo">The place in the texture at which the sprite ends.</param>
    /// <param name="textureLow">The length of the first border in the texture.</param>
    /// <param name="textureHigh">The length of the second border in the texture.</param>
    /// <param name="length">The length of the whole sprite if its middle repeats, or 0 if it stretches.</param>
    public void Cut(
        float from, float to, float low, float high,
        float textureFrom, float textureTo, float textureLow, float textureHigh, float length)
    {
        m_slices.Clear();
        if (to <= from) return;

        // In too small a place the borders share what there is.
        float shrink = MathF.Min(1, (to - from) / MathF.Max(low + high, 0.001f));
        float start = from + low * shrink, end = to - high * shrink;
        float textureStart = textureFrom + textureLow, textureEnd = textureTo - textureHigh;
        if (start > from) m_slices.Add(new Slice(from, start, textureFrom, textureStart));
        if (end - start > 0.001f) AddMiddle(new Slice(start, end, textureStart, textureEnd), length - low - high);
        if (to > end) m_slices.Add(new Slice(end, to, textureEnd, textureTo));
    }

    /// <summary>Leaves only what lies between two places.</summary>
    public void Limit(float from, float to)
    {
        for (int i = m_slices.Count - 1; i >= 0; i--)
        {
            var slice = m_slices[i];
            if (slice.From >= from && slice.To <= to) continue;
            float start = MathF.Max(slice.From, from), end = MathF.Min(slice.To, to);
            if (end <= start) m_slices.RemoveAt(i);
            else m_slices[i] = new Slice(start, end, slice.TextureAt(start), slice.TextureAt(end));
        }
    }

    void AddMiddle(Slice whole, float tile)
    {
        if (tile <= 0)
        {
            m_slices.Add(whole);
            return;
        }

        tile = MathF.Max(tile, (whole.To - whole.From) / MaxTiles);
        for (float at = whole.From; at < whole.To - 0.001f; at += tile)
        {
            var slice = new Slice(at, at + tile, whole.TextureFrom, whole.TextureTo);
            float end = MathF.Min(at + tile, whole.To);
            m_slices.Add(slice with { To = end, TextureTo = slice.TextureAt(end) });
        }
    }
}
