using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>
/// A mesh shader and the material properties that it declares. Inputs whose names begin with an underscore are per instance, so
/// that different materials share a draw call; uniforms apply to the whole call.
/// </summary>
sealed class MaterialShader
{
    /// <summary>Units from here on belong to the frame: see scene.glsl.</summary>
    public const int ShadowTilesUnit = 5, SkyUnit = 6, ShadowUnit = 7;

    static readonly Dictionary<(string Name, string? LeanVariant), MaterialShader> s_shaders = [];
    static readonly Dictionary<string, DepthShader> s_depths = [];

    readonly GraphicsDevice m_device;
    readonly string m_name;
    readonly string? m_leanVariant;
    readonly ShaderProperty[] m_instanceProperties = new ShaderProperty[MeshInputs.PropertyCount];
    readonly ShaderProgram m_color;
    readonly MaterialUniforms m_uniforms;
    readonly int m_receivesShadows, m_meshCenter, m_meshHalf;
    DepthShader? m_depth;

    MaterialShader(GraphicsDevice device, string name, string? leanVariant)
    {
        (m_device, m_name, m_leanVariant) = (device, name, leanVariant);
        m_color = ShaderProgram.Load(device, name, leanVariant == null ? [] : ["LEAN", leanVariant]);
        m_color.SetSampler("skyMap", SkyUnit);
        m_color.SetSampler("shadowMap", ShadowUnit);
        m_color.SetSampler("shadowTiles", ShadowTilesUnit);
        (m_receivesShadows, m_meshCenter, m_meshHalf) = (
            m_color.Find("receivesShadows"), m_color.Find("meshCenter"), m_color.Find("meshHalf"));
        for (int i = 0; i < m_color.AttributeCount; i++)
        {
            var (input, location) = m_color.Attribute(i);
            TakesExtras |= input is "custom1" or "custom2" or "motion";
            if (input.StartsWith('_')) m_instanceProperties[location - MeshInputs.FirstProperty] = new ShaderProperty(input);
        }

        m_uniforms = new MaterialUniforms(m_color);
    }

    /// <summary>A small number of its own, for sorting.</summary>
    public int Order { get; } = s_shaders.Count;

    /// <summary>If true, different materials of this shader can't share a draw call.</summary>
    public bool HasUniforms => m_uniforms.Count > 0;

    /// <summary>The shader reads extra per-particle data: see <see cref="QuadExtras"/>.</summary>
    public bool TakesExtras { get; }

    public static MaterialShader Find(GraphicsDevice device, string name, string? leanVariant = null)
    {
        if (!s_shaders.TryGetValue((name, leanVariant), out var shader))
            s_shaders[(name, leanVariant)] = shader = new MaterialShader(device, name, leanVariant);
        return shader;
    }

    public bool Is(string name, string? leanVariant) => m_name == name && m_leanVariant == leanVariant;

    /// <summary>Writes the per-instance values.</summary>
    public void Fill(Span<Vector4> properties, Material material, ShaderValues? overrides, float opacity = 1)
    {
        for (int i = 0; i < properties.Length; i++)
        {
            var property = m_instanceProperties[i];
            if (property.Id == 0) continue;
            bool isColor = property == Material.ColorValue;
            properties[i] = MaterialUniforms.Find(property, material, overrides, isColor ? Vector4.One : default);
            if (isColor) properties[i].W *= opacity;
        }
    }

    /// <summary>The index of a per-instance value; -1 if the shader doesn't use it.</summary>
    public int SlotOf(ShaderProperty property) => Array.IndexOf(m_instanceProperties, property);

    /// <summary>Selects the shader of the same shapes without colour, for shadows and for bodies that fade.</summary>
    public void UseForDepth(in Matrix4x4 viewProjection, in Bounds mesh)
    {
        if (m_depth == null && !s_depths.TryGetValue(m_name, out m_depth))
            s_depths[m_name] = m_depth = new DepthShader(m_device, m_name);
        m_depth.Use(viewProjection, mesh);
    }

    /// <summary>Selects the shader and sets its per-call uniforms.</summary>
    /// <param name="picture">Takes the place of the material's main texture: what a sprite shows.</param>
    public void Use(GraphicsDevice device, Material material, ShaderValues? overrides, Texture? picture = null)
    {
        device.Use(m_color);
        m_uniforms.Set(device, material, overrides, picture);
    }

    public void SetMesh(in Bounds mesh, bool receivesShadows)
    {
        m_color.Set(m_meshCenter, mesh.Center);
        m_color.Set(m_meshHalf, mesh.Extents);
        m_color.Set(m_receivesShadows, receivesShadows ? 1f : 0);
    }
}

/// <summary>Shared by all variants of a mesh shader.</summary>
sealed class DepthShader
{
    readonly ShaderProgram m_program;
    readonly int m_projection, m_meshCenter, m_meshHalf;

    public DepthShader(GraphicsDevice device, string name)
    {
        m_program = ShaderProgram.Load(device, name, "DEPTH_ONLY");
        (m_projection, m_meshCenter, m_meshHalf) = (
            m_program.Find("depthProjection"), m_program.Find("meshCenter"), m_program.Find("meshHalf"));
    }

    public void Use(in Matrix4x4 viewProjection, in Bounds mesh)
    {
        m_program.Set(m_projection, viewProjection);
        m_program.Set(m_meshCenter, mesh.Center);
        m_program.Set(m_meshHalf, mesh.Extents);
    }
}
