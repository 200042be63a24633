using System.Numerics;
using Engine.Input;
using Engine.Maths;
using Silk.NET.OpenGL;

namespace Engine.Drawing;

/// <summary>
/// The graphics card. There is none without a display: then <see cref="Current"/> is null and everything but the drawing works.
/// It caches the GL state and skips redundant changes.
/// </summary>
public sealed class GraphicsDevice
{
    const int TextureUnits = 16;

    /// <summary>For filling textures. No shader reads from it, so a draw call that is being prepared keeps its own.</summary>
    const int UploadUnit = TextureUnits - 1;

    static readonly string[] s_softwareNames = ["llvmpipe", "softpipe", "SwiftShader", "Basic Render", "Software"];

    readonly uint[] m_textures = new uint[TextureUnits];
    readonly uint m_noVertices;
    readonly bool m_tellsOfResets;
    int m_activeUnit;
    uint m_program;
    uint m_vertexArray;
    DrawState m_state;

    GraphicsDevice(GL gl)
    {
        Gl = gl;
        IsSoftware = s_softwareNames.Any(name => Name.Contains(name, StringComparison.OrdinalIgnoreCase));
        StartsAtInstance = gl.IsExtensionPresent("GL_ARB_base_instance");
        m_tellsOfResets = gl.IsExtensionPresent("GL_KHR_robustness");
        m_noVertices = gl.GenVertexArray();
        gl.FrontFace(FrontFaceDirection.CW);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gl.Disable(EnableCap.Dither);
        ResetState();
    }

    public static GraphicsDevice? Current { get; private set; }

    public string Name => Gl.GetStringS(StringName.Renderer);

    public string Vendor => Gl.GetStringS(StringName.Vendor);

    public string Version => Gl.GetStringS(StringName.Version);

    /// <summary>There is no graphics card: the processor draws.</summary>
    public bool IsSoftware { get; internal set; }

    /// <summary>The driver was reset, by a fault or an update: textures and shaders are gone, and nothing more is drawn.</summary>
    internal bool IsLost => m_tellsOfResets && Gl.GetGraphicsResetStatus() != GLEnum.NoError;

    /// <summary>A draw call can begin at any instance of a buffer. Otherwise the vertex array has to begin there.</summary>
    internal bool StartsAtInstance { get; }

    public int MaxTextureSize => Gl.GetInteger(GLEnum.MaxTextureSize);

    /// <summary>Raw OpenGL, for the other classes of this folder and for measurements.</summary>
    internal GL Gl { get; }

    /// <summary>The offscreen target that the window shows next, so that it can be read back whatever the window does.</summary>
    public RenderTarget Window { get; private set; } = null!;

    /// <summary>Where drawing goes now.</summary>
    public RenderTarget Target { get; private set; } = null!;

    /// <summary>How many were drawn by indices since the program's start, visible or not.</summary>
    public long Triangles { get; private set; }

    /// <summary>Counted for measurements.</summary>
    internal long DrawCalls { get; set; }

    internal static void Open(GL gl)
    {
        var device = Current = new GraphicsDevice(gl);
        device.Target = device.Window = new RenderTarget(device, Screen.Width, Screen.Height);
        TextureBudget.FitToWindow();
    }

    internal static void Close() => Current = null;

    /// <summary>Sets the render target, and the whole of it as the viewport. Null is the window.</summary>
    public void SetTarget(RenderTarget? target)
    {
        if (target == null) Window.Resize(Screen.Width, Screen.Height);
        Target = target ?? Window;
        BindTarget();
        SetViewport(0, 0, Target.Width, Target.Height);
    }

    /// <summary>In pixels from the lower left corner.</summary>
    public void SetViewport(int x, int y, int width, int height) =>
        Gl.Viewport(x, y, (uint)Math.Max(width, 0), (uint)Math.Max(height, 0));

    /// <summary>Wipes the target; a missing colour keeps the picture and clears the depth only.</summary>
    public void Clear(Color? color)
    {
        Apply(new DrawState(Depth: DepthMode.TestAndWrite));
        var what = ClearBufferMask.DepthBufferBit;
        if (color is { } c)
        {
            what |= ClearBufferMask.ColorBufferBit;
            Gl.ClearColor(c.R * c.A, c.G * c.A, c.B * c.A, c.A);
        }

        Gl.Clear(what);
    }

    public void Use(ShaderProgram program)
    {
        if (m_program == program.Handle) return;
        m_program = program.Handle;
        Gl.UseProgram(m_program);
    }

    /// <summary>A missing texture reads as white.</summary>
    public void Bind(Texture? texture, int unit = 0) => BindHandle(unit, (texture != null ? texture : Texture.White).Handle);

    public void Bind(VertexArray vertices) => BindVertexArray(vertices.Handle);

    public void Apply(in DrawState state)
    {
        if (state == m_state) return;
        if (state.Blend != m_state.Blend) ApplyBlend(state.Blend);
        if (state.Depth != m_state.Depth) ApplyDepth(state.Depth);
        if (state.Cull != m_state.Cull) ApplyCull(state.Cull);
        if (state.WritesColor != m_state.WritesColor)
            Gl.ColorMask(state.WritesColor, state.WritesColor, state.WritesColor, state.WritesColor);
        m_state = state;
    }

    /// <summary>Binds a uniform block's content, for all shaders that read from this binding.</summary>
    public void BindBlock(GpuBuffer block, uint binding) =>
        Gl.BindBufferBase(BufferTargetARB.UniformBuffer, binding, block.Handle);

    /// <summary>What shaders read where the vertices lack an input.</summary>
    public void SetMissing(in VertexAttribute input, Vector4 value) =>
        Gl.VertexAttrib4((uint)input.Location, value.X, value.Y, value.Z, value.W);

    /// <summary>Draws triangles by the indices of the vertex array.</summary>
    /// <param name="firstInstance">Other than 0 only if the device <see cref="StartsAtInstance"/>.</param>
    public unsafe void DrawIndexed(VertexArray vertices, int firstIndex, int indexCount, int instances = 1, int firstInstance = 0)
    {
        Bind(vertices);
        DrawCalls++;
        Triangles += (long)indexCount / 3 * instances;
        var (type, size) = vertices.HasShortIndices
            ? (DrawElementsType.UnsignedShort, sizeof(ushort)) : (DrawElementsType.UnsignedInt, sizeof(uint));
        void* start = (void*)(firstIndex * size);
        if (firstInstance == 0) Gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)indexCount, type, start, (uint)instances);
        else
            Gl.DrawElementsInstancedBaseInstance(
                PrimitiveType.Triangles, (uint)indexCount, type, start, (uint)instances, (uint)firstInstance);
    }

    /// <summary>Draws a strip of triangles, in which each vertex makes one with the two before it.</summary>
    public void DrawStrip(VertexArray vertices, int vertexCount, int instances = 1)
    {
        Bind(vertices);
        DrawCalls++;
        Gl.DrawArraysInstanced(PrimitiveType.TriangleStrip, 0, (uint)vertexCount, (uint)instances);
    }

    /// <summary>One triangle that covers the viewport; the shader finds its place by the vertex number.</summary>
    public void DrawFullScreen()
    {
        BindVertexArray(m_noVertices);
        DrawCalls++;
        Gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    /// <summary>Lets the graphics card begin with what was drawn so far, instead of waiting for more.</summary>
    public void Flush() => Gl.Flush();

    /// <summary>Goes back to the target after another one was bound. There is none yet while the device opens.</summary>
    internal void BindTarget() => Gl.BindFramebuffer(FramebufferTarget.Framebuffer, (Target ?? Window)?.Framebuffer ?? 0);

    internal void BindVertexArray(uint handle)
    {
        if (m_vertexArray == handle) return;
        m_vertexArray = handle;
        Gl.BindVertexArray(handle);
    }

    internal void BindHandle(int unit, uint texture)
    {
        if (m_textures[unit] == texture) return;
        Activate(unit);
        m_textures[unit] = texture;
        Gl.BindTexture(TextureTarget.Texture2D, texture);
    }

    /// <summary>Binds a texture to the upload unit, for <see cref="Gl"/> to fill or change it.</summary>
    internal void BindToFill(uint texture)
    {
        BindHandle(UploadUnit, texture);
        Activate(UploadUnit);
    }

    /// <summary>OpenGL reuses freed names, so the cached bindings of this one must be dropped.</summary>
    internal void ForgetTexture(uint texture)
    {
        for (int i = 0; i < m_textures.Length; i++)
        {
            if (m_textures[i] == texture) m_textures[i] = uint.MaxValue;
        }
    }

    internal void ForgetVertexArray(uint handle)
    {
        if (m_vertexArray == handle) m_vertexArray = uint.MaxValue;
    }

    void ResetState()
    {
        m_program = uint.MaxValue;
        m_vertexArray = uint.MaxValue;
        m_activeUnit = -1;
        Array.Fill(m_textures, uint.MaxValue);
        m_state = default;
        ApplyBlend(m_state.Blend);
        ApplyDepth(m_state.Depth);
        ApplyCull(m_state.Cull);
        m_state = m_state with { WritesColor = true };
        Gl.ColorMask(true, true, true, true);
    }

    void Activate(int unit)
    {
        if (m_activeUnit != unit) Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        m_activeUnit = unit;
    }

    void ApplyBlend(BlendMode mode)
    {
        Switch(EnableCap.Blend, mode != BlendMode.None);
        switch (mode)
        {
            case BlendMode.Normal: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha); break;
            case BlendMode.Add: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.One); break;
            case BlendMode.Screen: Gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcColor); break;
            case BlendMode.Multiply: Gl.BlendFunc(BlendingFactor.DstColor, BlendingFactor.OneMinusSrcAlpha); break;
        }
    }

    void ApplyDepth(DepthMode mode)
    {
        Switch(EnableCap.DepthTest, mode != DepthMode.Off);
        Gl.DepthMask(mode == DepthMode.TestAndWrite);
    }

    void ApplyCull(CullMode mode)
    {
        Switch(EnableCap.CullFace, mode != CullMode.None);
        if (mode != CullMode.None) Gl.CullFace(mode == CullMode.Back ? TriangleFace.Back : TriangleFace.Front);
    }

    void Switch(EnableCap what, bool on)
    {
        if (on) Gl.Enable(what);
        else Gl.Disable(what);
    }
}
