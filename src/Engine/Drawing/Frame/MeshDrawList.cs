namespace Engine.Drawing;

/// <summary>Mesh parts sorted for drawing, with their instances in the same order.</summary>
sealed class MeshDrawList
{
    long[] m_keys = new long[64];
    MeshDraw[] m_draws = new MeshDraw[64];

    public int Count { get; private set; }

    public ReadOnlySpan<MeshDraw> Draws => m_draws.AsSpan(0, Count);

    /// <summary>The place of the first instance in the buffer.</summary>
    public int FirstInstance { get; private set; }

    public void Clear()
    {
        m_draws.AsSpan(0, Count).Clear();
        Count = 0;
    }

    public void Add(in MeshDraw draw)
    {
        if (Count == m_draws.Length)
        {
            Array.Resize(ref m_draws, Count * 2);
            Array.Resize(ref m_keys, Count * 2);
        }

        m_keys[Count] = draw.Key;
        m_draws[Count++] = draw;
    }

    public void Sort() => Array.Sort(m_keys, m_draws, 0, Count);

    /// <summary>Adds an instance for each part to the end of a list.</summary>
    public void WriteInstances(ref MeshInstance[] instances, ref int count)
    {
        FirstInstance = count;
        if (count + Count > instances.Length) Array.Resize(ref instances, Math.Max(instances.Length * 2, count + Count));
        foreach (var draw in Draws)
        {
            ref var instance = ref instances[count++];
            instance.SetPlace(draw.Renderer.Owner.LocalToWorld);
            draw.Shader.Fill(instance.Properties, draw.Material, draw.Renderer.OverridesOrNone, draw.Renderer.Opacity);
        }
    }
}
