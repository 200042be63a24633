using System.Numerics;
using Engine.Logging;
using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>
/// Reduces the shadow map to tiles that hold the least and the greatest depth around them, first along x and then along y. A
/// point nearer than the minimum is fully lit and one beyond the maximum fully shadowed, and needs no soft samples.
/// </summary>
sealed unsafe class ShadowMinMaxPass(GraphicsDevice device)
{
    /// <summary>Depths that lie closer to a tile's limits are sampled after all.</summary>
    const float Epsilon = (1 + 1f / 65536) / 8192;

    const int MinMapSize = 16, MinTile = 2;

    readonly Target m_rows = new(device), m_tiles = new(device);
    ShaderProgram? m_program;
    uint m_rawSampler;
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
    public void Draw(uint shadowTexture)
    {
        if (m_program == null) Load();
        device.Apply(new DrawState(BlendMode.None));

        // A sampler without comparison reads the map's raw depths, so that it needn't be copied.
        device.Gl.BindSampler(MaterialShader.ShadowTilesUnit, m_rawSampler);
        Reduce(shadowTexture, m_rows.Height, m_rows, Vector2.UnitX);
        device.Gl.BindSampler(MaterialShader.ShadowTilesUnit, 0);
        Reduce(m_rows.Texture, m_rows.Width, m_tiles, Vector2.UnitY);
        device.BindHandle(MaterialShader.ShadowTilesUnit, m_tiles.Texture);
    }

    void Load()
    {
        m_program = ShaderProgram.Load(device, "shadow-tiles");
        m_program.SetSampler("source", MaterialShader.ShadowTilesUnit);
        (m_sourceSize, m_axis) = (m_program.Find("sourceSize"), m_program.Find("axis"));
        m_rawSampler = device.Gl.GenSampler();
        device.Gl.SamplerParameter(m_rawSampler, SamplerParameterI.MinFilter, (int)TextureMinFilter.Nearest);
    }

    void Reduce(uint source, int sourceWidth, Target target, Vector2 axis)
    {
        device.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, target.Framebuffer);
        device.SetViewport(0, 0, target.Width, target.Height);
        device.BindHandle(MaterialShader.ShadowTilesUnit, source);
        m_program!.Set(m_sourceSize, new Vector3(sourceWidth - 1, m_rows.Height - 1, m_rows.Height / m_rows.Width));
        m_program.Set(m_axis, axis);
        device.DrawFullScreen();
    }

    /// <summary>Two floats a texel.</summary>
    sealed class Target(GraphicsDevice device)
    {
        public uint Texture { get; } = device.Gl.GenTexture();

        public uint Framebuffer { get; } = device.Gl.GenFramebuffer();

        public int Width { get; private set; }

        public int Height { get; private set; }

        /// <summary>False if the graphics card can't draw into such a picture.</summary>
        public bool Resize(int width, int height)
        {
            if (width == Width && height == Height) return true;
            (Width, Height) = (width, height);
            var gl = device.Gl;
            device.BindToFill(Texture);
            gl.TexImage2D(
                TextureTarget.Texture2D, 0, InternalFormat.RG32f, (uint)width, (uint)height, 0, PixelFormat.RG,
                PixelType.Float, null);
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Nearest);
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, Framebuffer);
            gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Texture, 0);
            return gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) == GLEnum.FramebufferComplete;
        }
    }
}
