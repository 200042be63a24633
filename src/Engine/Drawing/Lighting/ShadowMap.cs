using System.Numerics;
using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>The scene's depth as seen from the sun.</summary>
sealed unsafe class ShadowMap
{
    readonly GraphicsDevice m_device;
    readonly uint m_framebuffer;
    readonly uint m_texture;
    int m_size;
    ShadowMinMaxPass? m_tiles;
    bool m_hasTiles;

    public ShadowMap(GraphicsDevice device)
    {
        m_device = device;
        var gl = device.Gl;
        m_texture = gl.GenTexture();
        Resize(DrawQuality.Current.ShadowMapSize);
        Set(TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        Set(TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        Set(TextureParameterName.TextureWrapS, (int)TextureWrapMode.ClampToEdge);
        Set(TextureParameterName.TextureWrapT, (int)TextureWrapMode.ClampToEdge);
        Set(TextureParameterName.TextureCompareMode, (int)TextureCompareMode.CompareRefToTexture);
        Set(TextureParameterName.TextureCompareFunc, (int)DepthFunction.Lequal);

        m_framebuffer = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_framebuffer);
        gl.FramebufferTexture2D(
            FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, m_texture, 0);
        gl.DrawBuffer(DrawBufferMode.None);
        gl.ReadBuffer(ReadBufferMode.None);

        void Set(TextureParameterName name, int value) => gl.TexParameter(TextureTarget.Texture2D, name, value);
    }

    /// <summary>From the world to the map, which spans -1 to 1.</summary>
    public static Matrix4x4 MatrixOf(SunLight sun)
    {
        var box = sun.FindShadowBox();
        var (center, half) = (box.Center, box.Extents);
        return sun.View * Matrix4x4.CreateTranslation(-center) * Matrix4x4.CreateScale(1 / half.X, 1 / half.Y, 1 / half.Z);
    }

    public void Resize(int size)
    {
        if (size == m_size) return;
        m_size = size;
        m_device.BindToFill(m_texture);
        m_device.Gl.TexImage2D(
            TextureTarget.Texture2D, 0, InternalFormat.DepthComponent16, (uint)size, (uint)size, 0,
            PixelFormat.DepthComponent, PixelType.UnsignedShort, null);
    }

    /// <summary>Makes the map ready to be drawn into.</summary>
    public void Begin()
    {
        var gl = m_device.Gl;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_framebuffer);
        m_device.SetViewport(0, 0, m_size, m_size);
        m_device.Apply(new DrawState(Depth: DepthMode.TestAndWrite));
        gl.Clear(ClearBufferMask.DepthBufferBit);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(1.5f, 2);
    }

    /// <summary>Tiles pay off only at high resolutions. Returns what shaders need to read them.</summary>
    public Vector4 PrepareTiles(int tile, Vector2 pixels)
    {
        const float LeastPixelsATexel = 0.4f;
        bool pays = tile > 0 && !DrawQuality.Current.IsLean && pixels.X * pixels.Y >= LeastPixelsATexel * m_size * m_size;
        var tiling = pays ? (m_tiles ??= new ShadowMinMaxPass(m_device)).Prepare(m_size, tile) : default;
        m_hasTiles = tiling.X > 0;
        return tiling;
    }

    public void End()
    {
        m_device.Gl.Disable(EnableCap.PolygonOffsetFill);
        if (m_hasTiles) m_tiles!.Draw(m_texture);
    }

    public void Bind() => m_device.BindHandle(MaterialShader.ShadowUnit, m_texture);
}
