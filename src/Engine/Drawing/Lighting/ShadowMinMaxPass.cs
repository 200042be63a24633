using System.Numerics;
using Engine.Logging;

namespace Engine.Drawing;

/// <summary>
/// Reduces the shadow map to tiles that hold the least and the greatest depth around them, first along x and then along y. A
/// point nearer than the minimum is fully lit and one beyond the maximum fully shadowed, and needs no soft samples.
/// </summary>
sealed class ShadowMinMaxPass(GraphicsDevice device)
{
    /// <summary>Depths that lie closer to a tile's limits are sampled after all.</summary>
    const float Epsilon = (1 + 1f / 65536) / 8192;

    const int MinMapSize = 16, MinTile = 2;

    readonly FloatTarget m_rows = new(device), m_tiles = new(device);
    ShaderProgram? m_program;
    int m_sourceSize, m_axis;
    bool m_isUnsupported;

    /// <summary>
    /// What shaders need to read the tiles: 1, tiles a texel, the last tile, the epsilon. All 0 if there are none.
    /// </summary>
    public static Vector4 ParamsFor(int mapSize, int tile)
    {
        tile = Math.Max(tile, MinTile);
        return mapSize >= MinMapSize && mapSize % tile == 0 ? new Vector4(1, 1f / tile, mapSize / tile - 1, Epsilon) : default;
    }

    /// <summary>Makes the targets ready, and returns <see cref="ParamsFor"/> if it can draw into them.</summary>
    public Vector4 Prepare(int mapSize, int tile)
    {
        var values = ParamsFor(mapSize, tile);
        if (values.X == 0 || m_isUnsupported) return default;
        int count = (int)values.Z + 1;
        m_isUnsupported = !m_rows.Resize(count, mapSize) || !m_tiles.Resize(count, count);
        if (m_isUnsupported) EngineLog.Warning("[MainLightShadow] min/max early-out off: RG32F render unsupported");
        return m_isUnsupported ? default : values;
    }

    /// <summary>Leaves the tiles bound for the shaders of the scene.</summary>
    public void Draw(DepthTarget depths)
    {
        if (m_program == null) Load();
        device.Apply(new DrawState(BlendMode.None));

        depths.BeginRaw(MaterialShader.ShadowTilesUnit);
        Reduce(m_rows.Height, m_rows, Vector2.UnitX);
        depths.EndRaw(MaterialShader.ShadowTilesUnit);
        m_rows.Bind(MaterialShader.ShadowTilesUnit);
        Reduce(m_rows.Width, m_tiles, Vector2.UnitY);
        m_tiles.Bind(MaterialShader.ShadowTilesUnit);
    }

    void Load()
    {
        m_program = ShaderProgram.Load(device, "shadow-tiles");
        m_program.SetSampler("source", MaterialShader.ShadowTilesUnit);
        (m_sourceSize, m_axis) = (m_program.Find("sourceSize"), m_program.Find("axis"));
    }

    /// <summary>Reads from what is bound.</summary>
    void Reduce(int sourceWidth, FloatTarget target, Vector2 axis)
    {
        target.Begin();
        m_program!.Set(m_sourceSize, new Vector3(sourceWidth - 1, m_rows.Height - 1, m_rows.Height / m_rows.Width));
        m_program.Set(m_axis, axis);
        device.DrawFullScreen();
    }
}
