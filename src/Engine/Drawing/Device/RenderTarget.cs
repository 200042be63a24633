using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>
/// A framebuffer with depth. A multisampled one is complete in <see cref="Texture"/> only after
/// <see cref="Resolve"/>.
/// </summary>
public sealed unsafe class RenderTarget : IDisposable
{
    readonly GraphicsDevice m_device;
    readonly int m_samples;
    readonly bool m_hasDepth;
    readonly bool m_hasMipmaps;
    uint m_resolved;
    uint m_color;
    uint m_depth;

    public RenderTarget(GraphicsDevice device, int width, int height, int samples = 1, bool depth = true, bool mipmaps = false)
    {
        m_device = device;
        m_samples = Math.Min(samples, device.Gl.GetInteger(GLEnum.MaxSamples));
        m_hasDepth = depth;
        m_hasMipmaps = mipmaps;
        Create(width, height);
    }

    public int Width { get; private set; }

    public int Height { get; private set; }

    public Texture Texture { get; private set; } = null!;

    internal uint Framebuffer { get; private set; }

    /// <summary>
    /// Does nothing if the size is the same; otherwise the content is lost and <see cref="Texture"/> is replaced.
    /// </summary>
    public void Resize(int width, int height)
    {
        if (width == Width && height == Height) return;
        Free();
        Create(width, height);
    }

    /// <summary>Brings what was drawn into the texture.</summary>
    public void Resolve()
    {
        if (m_samples > 1) CopyTo(m_resolved);
    }

    /// <summary>The picture as it was last drawn: four bytes a pixel, the lowest row first.</summary>
    public byte[] ReadPixels()
    {
        Resolve();
        byte[] pixels = new byte[Width * Height * 4];
        m_device.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, m_samples > 1 ? m_resolved : Framebuffer);
        fixed (byte* p = pixels)
            m_device.Gl.ReadPixels(0, 0, (uint)Width, (uint)Height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        m_device.BindTarget();
        return pixels;
    }

    /// <summary>Draws into each mip level directly, which is much faster than generating the mipmaps.</summary>
    internal void DrawLevels(Action draw)
    {
        m_device.SetTarget(this);
        for (int level = Texture.LevelCount - 1; level >= 0; level--)
        {
            m_device.Gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
                TextureTarget.Texture2D, Texture.Handle, level);
            m_device.SetViewport(0, 0, Math.Max(Width >> level, 1), Math.Max(Height >> level, 1));
            draw();
        }
    }

    /// <summary>Copies the colours to another picture of the same size.</summary>
    internal void CopyTo(uint framebuffer) => CopyTo(framebuffer, Width, Height);

    /// <summary>Blits to another target, which may have another size unless this one is multisampled.</summary>
    internal void StretchTo(RenderTarget other) => CopyTo(other.Framebuffer, other.Width, other.Height);

    public void Dispose() => Free();

    void CopyTo(uint framebuffer, int width, int height)
    {
        var filter = width == Width && height == Height ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear;
        var gl = m_device.Gl;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Framebuffer);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, framebuffer);
        gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, width, height, ClearBufferMask.ColorBufferBit, filter);
        m_device.BindTarget();
    }

    void Create(int width, int height)
    {
        (Width, Height) = (width, height);
        var gl = m_device.Gl;
        Texture = new Texture("Render target", width, height, mipmaps: m_hasMipmaps);
        if (m_samples > 1)
        {
            m_resolved = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_resolved);
            gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
                TextureTarget.Texture2D, Texture.Handle, 0);
        }

        Framebuffer = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, Framebuffer);
        if (m_samples > 1)
        {
            m_color = CreateBuffer(InternalFormat.Rgba8);
            gl.FramebufferRenderbuffer(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, RenderbufferTarget.Renderbuffer, m_color);
        }
        else
        {
            gl.FramebufferTexture2D(
                FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
                TextureTarget.Texture2D, Texture.Handle, 0);
        }

        if (m_hasDepth)
        {
            m_depth = CreateBuffer(InternalFormat.DepthComponent24);
            gl.FramebufferRenderbuffer(
                FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, RenderbufferTarget.Renderbuffer, m_depth);
        }

        m_device.BindTarget();
    }

    uint CreateBuffer(InternalFormat format)
    {
        var gl = m_device.Gl;
        uint buffer = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        if (m_samples > 1)
            gl.RenderbufferStorageMultisample(
                RenderbufferTarget.Renderbuffer, (uint)m_samples, format, (uint)Width, (uint)Height);
        else gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, format, (uint)Width, (uint)Height);
        return buffer;
    }

    void Free()
    {
        var gl = m_device.Gl;
        gl.DeleteFramebuffer(Framebuffer);
        if (m_resolved != 0) gl.DeleteFramebuffer(m_resolved);
        if (m_color != 0) gl.DeleteRenderbuffer(m_color);
        if (m_depth != 0) gl.DeleteRenderbuffer(m_depth);
        (Framebuffer, m_resolved, m_color, m_depth) = (0, 0, 0, 0);
        Texture.DestroyNow();
    }
}
