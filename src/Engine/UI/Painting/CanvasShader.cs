using Engine.Drawing;

namespace Engine.UI.Painting;

/// <summary>The plain shader of canvases, or one that a material builds on it; see canvas.glsl.</summary>
sealed class CanvasShader
{
    public const string Plain = "canvas";
    public const uint MaskBinding = 0;

    /// <summary>The units below belong to the cameras' shaders.</summary>
    public const int FirstTextureUnit = 8;

    public const int MaskUnit = FirstTextureUnit + SheetRun.MaxTextures;

    public CanvasShader(GraphicsDevice device, string name)
    {
        Program = ShaderProgram.Load(device, name);
        Projection = Program.Find("projection");
        Uniforms = new MaterialUniforms(Program);
        for (int i = 0; i < SheetRun.MaxTextures; i++) Program.SetSampler($"texture{i}", FirstTextureUnit + i);
        for (int i = 0; i < MaskTable.MaxTextures; i++) Program.SetSampler($"maskTexture{i}", MaskUnit + i);
        device.Gl.UniformBlockBinding(Program.Handle, device.Gl.GetUniformBlockIndex(Program.Handle, "Masks"), MaskBinding);
    }

    public ShaderProgram Program { get; }

    public int Projection { get; }

    public MaterialUniforms Uniforms { get; }
}
