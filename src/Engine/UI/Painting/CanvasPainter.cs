using System.Numerics;
using Engine.Drawing;
using Engine.UI.Fonts;

namespace Engine.UI.Painting;

/// <summary>Draws the quads of sheets, with one draw call for each run.</summary>
sealed class CanvasPainter(GraphicsDevice device)
{
    static CanvasPainter? s_current;

    readonly GraphicsDevice m_device = device;
    readonly GpuBuffer m_indices = new(device, changesOften: false);

    /// <summary>By <see cref="RunKind"/>.</summary>
    readonly CanvasShader[] m_kinds =
        [new(device, CanvasShader.Name, "PLAIN"), new(device, CanvasShader.Name), new(device, CanvasShader.Name, "SHAPES")];

    readonly Dictionary<string, CanvasShader> m_shaders = [];
    int m_indexedQuads;

    public static CanvasPainter Of(GraphicsDevice device) => s_current ??= new CanvasPainter(device);

    public SheetBuffers CreateBuffers() => new(m_device, m_indices);

    public void Draw(
        SheetBuffers buffers, in Matrix4x4 projection, ReadOnlySpan<SheetRun> runs, ReadOnlySpan<Texture?> maskTextures)
    {
        m_device.BindBlock(buffers.Masks, CanvasShader.MaskBinding);
        m_device.Bind(GlyphPage.Texture, CanvasShader.GlyphUnit);
        for (int i = 0; i < maskTextures.Length; i++) m_device.Bind(maskTextures[i], CanvasShader.MaskUnit + i);
        foreach (var run in runs)
        {
            var textures = run.Textures;
            for (int i = 0; i < SheetRun.MaxTextures; i++)
                m_device.Bind(i < textures.Length ? textures[i] : null, CanvasShader.FirstTextureUnit + i);
            Use(run, projection);
            m_device.DrawIndexed(buffers.Array, run.FirstQuad * 6, run.QuadCount * 6);
        }
    }

    /// <summary>Draws nothing with the material's shader, since software OpenGL compiles it only with the first draw call.</summary>
    public void Prepare(Material material)
    {
        if (m_shaders.ContainsKey(material.Shader)) return;
        using var buffers = CreateBuffers();
        buffers.Fill(new CanvasVertex[4], []);
        ReserveIndices(1);
        var run = new SheetRun();
        run.Begin(0, RunKind.Shaped, material);
        run.QuadCount = 1;
        m_device.SetTarget(null);
        Draw(buffers, Matrix4x4.Identity, [run], new Texture?[MaskTable.MaxTextures]);
    }

    /// <summary>All sheets share the indices of their quads, which are always the same.</summary>
    public void ReserveIndices(int quadCount)
    {
        if (quadCount <= m_indexedQuads) return;
        m_indexedQuads = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(quadCount, 1024));
        uint[] indices = new uint[m_indexedQuads * 6];
        for (uint quad = 0; quad < m_indexedQuads; quad++)
        {
            var six = indices.AsSpan((int)quad * 6, 6);
            (six[0], six[1], six[2], six[3], six[4], six[5]) = (
                quad * 4, quad * 4 + 1, quad * 4 + 2, quad * 4, quad * 4 + 2, quad * 4 + 3);
        }

        m_indices.Fill<uint>(indices);
    }

    void Use(SheetRun run, in Matrix4x4 projection)
    {
        var shader = m_kinds[(int)run.Kind];
        var state = DrawState.Flat;
        if (run.Material is var material && material != null)
        {
            if (!m_shaders.TryGetValue(material.Shader, out shader))
                m_shaders[material.Shader] = shader = new CanvasShader(m_device, material.Shader, "SHAPES");
            if (material.Blend != BlendMode.None) state = new DrawState(material.Blend);
            shader.Uniforms.Set(m_device, material);
        }

        m_device.Apply(state);
        shader.Program.Set(shader.Projection, projection);
    }
}

/// <summary>The shader of canvases, or one that a material builds on it; see canvas.glsl.</summary>
sealed class CanvasShader
{
    public const string Name = "canvas";
    public const uint MaskBinding = ShaderProgram.SceneBinding + 1;

    /// <summary>The units below belong to the cameras' shaders.</summary>
    public const int FirstTextureUnit = 8;

    public const int GlyphUnit = FirstTextureUnit + SheetRun.MaxTextures;
    public const int MaskUnit = GlyphUnit + 1;

    public CanvasShader(GraphicsDevice device, string name, params ReadOnlySpan<string> defines)
    {
        Program = ShaderProgram.Load(device, name, defines);
        Projection = Program.Find("projection");
        Uniforms = new MaterialUniforms(Program);
        for (int i = 0; i < SheetRun.MaxTextures; i++) Program.SetSampler($"texture{i}", FirstTextureUnit + i);
        Program.SetSampler("glyphs", GlyphUnit);
        for (int i = 0; i < MaskTable.MaxTextures; i++) Program.SetSampler($"maskTexture{i}", MaskUnit + i);
        Program.SetBlock("Masks", MaskBinding);
    }

    public ShaderProgram Program { get; }

    public int Projection { get; }

    public MaterialUniforms Uniforms { get; }
}
