using Engine.Drawing;

namespace Engine.UI.Painting;

/// <summary>Quads that go into one draw call, with the textures that they use.</summary>
sealed class SheetRun
{
    public const int MaxTextures = 4;

    readonly Texture?[] m_textures = new Texture?[MaxTextures];
    int m_textureCount;

    public ReadOnlySpan<Texture?> Textures => m_textures.AsSpan(0, m_textureCount);

    public RunKind Kind { get; private set; }

    public Material? Material { get; private set; }

    public int FirstQuad { get; private set; }

    public int QuadCount { get; set; }

    public void Begin(int firstQuad, RunKind kind, Material? material)
    {
        (FirstQuad, QuadCount, Kind, Material) = (firstQuad, 0, kind, material);
        Array.Clear(m_textures);
        m_textureCount = 0;
    }

    /// <summary>Finds a place for each texture, and adds none if there isn't room for all.</summary>
    public bool TryAdd(List<Texture?> textures, Span<byte> slots)
    {
        int count = m_textureCount, room = Kind == RunKind.Plain ? 1 : MaxTextures;
        for (int i = 0; i < textures.Count; i++)
        {
            int slot = 0;
            while (slot < count && !ReferenceEquals(m_textures[slot], textures[i])) slot++;
            if (slot == room) return false;
            if (slot == count) m_textures[count++] = textures[i];
            slots[i] = (byte)slot;
        }

        m_textureCount = count;
        return true;
    }
}
