using Engine.Drawing;

namespace Engine.UI.Painting;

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
