using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// A shader and its values. The engine's built-in shaders each have a derived class with named fields; any other shader under
/// content/shaders is used through this class.
/// </summary>
public class Material : DataAsset
{
    public static readonly ShaderProperty ColorValue = new("_Color");
    public static readonly ShaderProperty MainTextureValue = new("_MainTex");

    static int s_lastOrder;

    MaterialShader? m_found;

    public Material() { }

    /// <summary>A copy, to be changed on its own.</summary>
    public Material(Material source) : this()
    {
        Name = source.Name;
        (Shader, Blend, WritesDepth, Cull, ThrowsShadow) =
            (source.Shader, source.Blend, source.WritesDepth, source.Cull, source.ThrowsShadow);
        Values.CopyFrom(source.Values);
    }

    /// <summary>The file NAME.glsl that draws the surface.</summary>
    [Authored] public string Shader { get; set; } = "toy";

    [Authored] public BlendMode Blend { get; set; }

    /// <summary>Hides what stands behind. Transparent bodies that do so show no inside while they fade.</summary>
    [Authored] public bool WritesDepth { get; set; } = true;

    [Authored] public CullMode Cull { get; set; } = CullMode.Back;

    /// <summary>Off for glass.</summary>
    [Authored] public bool ThrowsShadow { get; set; } = true;

    /// <summary>Values of a shader that has no class of its own, by their names.</summary>
    [Authored] public Dictionary<string, float> Numbers { get; set; } = [];

    [Authored] public Dictionary<string, Vector4> Vectors { get; set; } = [];

    [Authored] public Dictionary<string, Color> Colors { get; set; } = [];

    [Authored] public Dictionary<string, Texture> Textures { get; set; } = [];

    public ShaderValues Values { get; } = new();

    /// <summary>Drawn after all solid surfaces, from far to near.</summary>
    public bool IsTransparent => Blend != BlendMode.None;

    /// <summary>A unique sort key that keeps draws of this material together for batching.</summary>
    internal int DrawOrder { get; } = ++s_lastOrder;

    /// <summary>
    /// Defined in the lean shader, to leave out what the material doesn't use: drawing in software pays for branches that aren't
    /// taken. Each name costs a compilation.
    /// </summary>
    protected virtual string LeanVariant => "GENERAL";

    /// <summary>Looked up once, not in every frame.</summary>
    internal MaterialShader ShaderOn(GraphicsDevice device)
    {
        string? variant = DrawQuality.Current.IsLean ? LeanVariant : null;
        if (m_found == null || !m_found.Is(Shader, variant)) m_found = MaterialShader.Find(device, Shader, variant);
        return m_found;
    }

    /// <summary>Compiles the shader now instead of when it is first drawn.</summary>
    public void PrepareShader()
    {
        if (GraphicsDevice.Current is { } device) ShaderOn(device);
    }

    public override void OnLoaded()
    {
        foreach (var (name, value) in Numbers) Values.Set(new ShaderProperty(name), value);
        foreach (var (name, value) in Vectors) Values.Set(new ShaderProperty(name), value);
        foreach (var (name, value) in Colors) Values.Set(new ShaderProperty(name), value);
        foreach (var (name, value) in Textures) Values.Set(new ShaderProperty(name), value);
    }

    internal DrawState State => new(Blend, WritesDepth && !IsTransparent ? DepthMode.TestAndWrite : DepthMode.Test, Cull);
}
