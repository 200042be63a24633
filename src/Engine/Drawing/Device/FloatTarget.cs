using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>A target for numbers instead of colours: two floats a texel.</summary>
sealed unsafe class FloatTarget(GraphicsDevice device)
{
    readonly uint m_texture = device.Gl.GenTexture();
    readonly uint m_framebuffer = device.Gl.GenFramebuffer();

    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>False if the graphics card can't draw into such a target.</summary>
    public bool Resize(int width, int height)
    {
        if (width == Width && height == Height) return true;
        (Width, Height) = (width, height);
        var gl = device.Gl;
        device.BindToFill(m_texture);
        gl.TexImage2D(
            TextureTarget.Texture2D, 0, InternalFormat.RG32f, (uint)width, (uint)height, 0,
            PixelFormat.RG, PixelType.Float, null);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Nearest);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_framebuffer);
        gl.FramebufferTexture2D(
            FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, m_texture, 0);
        return gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) == GLEnum.FramebufferComplete;
    }

    /// <summary>Makes it the target, until another one is set.</summary>
    public void Begin()
    {
        device.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_framebuffer);
        device.SetViewport(0, 0, Width, Height);
    }

    public void Bind(int unit) => device.BindHandle(unit, m_texture);
}
