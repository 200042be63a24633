using System.Numerics;

namespace Engine.Drawing;

/// <summary>The scene's depth as seen from the sun.</summary>
sealed class ShadowMap(GraphicsDevice device)
{
    readonly DepthTarget m_depths = new(device, DrawQuality.Current.ShadowMapSize);
    ShadowMinMaxPass? m_tiles;
    bool m_hasTiles;

    /// <summary>From the world to the map, which spans -1 to 1.</summary>
    public static Matrix4x4 MatrixOf(SunLight sun)
    {
        var box = sun.FindShadowBox();
        var (center, half) = (box.Center, box.Extents);
        return sun.View * Matrix4x4.CreateTranslation(-center) * Matrix4x4.CreateScale(1 / half.X, 1 / half.Y, 1 / half.Z);
    }

    public void Resize(int size) => m_depths.Resize(size);

    /// <summary>Makes the map ready to be drawn into.</summary>
    public void Begin() => m_depths.Begin();

    /// <summary>Tiles pay off only at high resolutions. Returns what shaders need to read them.</summary>
    public Vector4 PrepareTiles(int tile, Vector2 pixels)
    {
        const float LeastPixelsATexel = 0.4f;
        int size = m_depths.Size;
        bool pays = tile > 0 && !DrawQuality.Current.IsLean && pixels.X * pixels.Y >= LeastPixelsATexel * size * size;
        var tiling = pays ? (m_tiles ??= new ShadowMinMaxPass(device)).Prepare(size, tile) : default;
        m_hasTiles = tiling.X > 0;
        return tiling;
    }

    public void End()
    {
        m_depths.End();
        if (m_hasTiles) m_tiles!.Draw(m_depths);
    }

    public void Bind() => m_depths.Bind(MaterialShader.ShadowUnit);
}
