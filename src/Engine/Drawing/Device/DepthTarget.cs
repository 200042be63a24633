using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>A square target for depths alone. Shaders compare with them, or read them as they are.</summary>
sealed unsafe class DepthTarget
{
    readonly GraphicsDevice m_device;
    readonly uint m_texture;
    readonly uint m_framebuffer;

    /// <summary>Reads the depths without comparing, so that they needn't be copied for that.</summary>
    readonly uint m_rawSampler;

    public DepthTarget(GraphicsDevice device, int size)
    {
        m_device = device;
        var gl = device.Gl;
        m_texture = gl.GenTexture();
        Resize(size);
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

        m_rawSampler = gl.GenSampler();
        gl.SamplerParameter(m_rawSampler, SamplerParameterI.MinFilter, (int)TextureMinFilter.Nearest);

        void Set(TextureParameterName name, int value) => gl.TexParameter(TextureTarget.Texture2D, name, value);
    }

    public int Size { get; private set; }

    public void Resize(int size)
    {
        if (size == Size) return;
        Size = size;
        m_device.BindToFill(m_texture);
        m_device.Gl.TexImage2D(
            TextureTarget.Texture2D, 0, InternalFormat.DepthComponent16, (uint)size, (uint)size, 0,
            PixelFormat.DepthComponent, PixelType.UnsignedShort, null);
    }

    /// <summary>Clears it and makes it the target. All depths are drawn a little farther away, until <see cref="End"/>.</summary>
    public void Begin()
    {
        var gl = m_device.Gl;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, m_framebuffer);
        m_device.SetViewport(0, 0, Size, Size);
        m_device.Apply(new DrawState(Depth: DepthMode.TestAndWrite));
        gl.Clear(ClearBufferMask.DepthBufferBit);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(1.5f, 2);
    }

    public void End() => m_device.Gl.Disable(EnableCap.PolygonOffsetFill);

    /// <summary>For shaders that compare with the depths.</summary>
    public void Bind(int unit) => m_device.BindHandle(unit, m_texture);

    /// <summary>For shaders that read the depths themselves. The unit does so until <see cref="EndRaw"/>.</summary>
    public void BeginRaw(int unit)
    {
        m_device.Gl.BindSampler((uint)unit, m_rawSampler);
        Bind(unit);
    }

    public void EndRaw(int unit) => m_device.Gl.BindSampler((uint)unit, 0);
}

public enum DepthMode
{
    /// <summary>Drawn over everything.</summary>
    Off,

    /// <summary>Hidden by what stands in front, hides nothing itself.</summary>
    Test,

    TestAndWrite,
}
