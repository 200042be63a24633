using System.Numerics;

namespace Engine.Drawing;

/// <summary>The uniforms of a shader whose names begin with an underscore; materials supply their values.</summary>
sealed class MaterialUniforms
{
    readonly ShaderProgram m_program;
    readonly Uniform[] m_uniforms;

    /// <summary>Textures take the first units, in the order of the shader.</summary>
    public MaterialUniforms(ShaderProgram program)
    {
        m_program = program;
        var uniforms = new List<Uniform>();
        int textureUnit = 0;
        for (int i = 0; i < program.UniformCount; i++)
        {
            var (name, kind) = program.Uniform(i);
            if (!name.StartsWith('_')) continue;
            bool isTexture = kind == UniformKind.Texture;
            if (isTexture) program.SetSampler(name, textureUnit);
            uniforms.Add(new Uniform(
                new ShaderProperty(name), program.Find(name), kind,
                isTexture ? textureUnit++ : -1, program.InitialValue(name, kind)));
        }

        m_uniforms = [.. uniforms];
    }

    public int Count => m_uniforms.Length;

    /// <param name="picture">Takes the place of the material's main texture: what a sprite shows.</param>
    public void Set(GraphicsDevice device, Material material, ShaderValues? overrides = null, Texture? picture = null)
    {
        foreach (var uniform in m_uniforms)
        {
            if (uniform.TextureUnit >= 0)
            {
                var texture = picture != null && uniform.Property == Material.MainTextureValue
                    ? picture
                    : FindTexture(uniform.Property, material, overrides);
                device.Bind(texture, uniform.TextureUnit);
                continue;
            }

            var value = Find(uniform.Property, material, overrides, uniform.Initial);
            switch (uniform.Kind)
            {
                case UniformKind.Float: m_program.Set(uniform.Location, value.X); break;
                case UniformKind.Vector2: m_program.Set(uniform.Location, new Vector2(value.X, value.Y)); break;
                case UniformKind.Vector3: m_program.Set(uniform.Location, new Vector3(value.X, value.Y, value.Z)); break;
                case UniformKind.Vector4: m_program.Set(uniform.Location, value); break;
                default: m_program.Set(uniform.Location, (int)value.X); break;
            }
        }
    }

    public static Vector4 Find(ShaderProperty property, Material material, ShaderValues? overrides, Vector4 otherwise)
    {
        if (overrides != null && overrides.TryGet(property, out var value)) return value;
        if (material.Values.TryGet(property, out value)) return value;
        return ShaderValues.Global.TryGet(property, out value) ? value : otherwise;
    }

    public static Texture? FindTexture(ShaderProperty property, Material material, ShaderValues? overrides)
    {
        var texture = overrides?.GetTexture(property);
        if (texture == null) texture = material.Values.GetTexture(property);
        return texture != null ? texture : ShaderValues.Global.GetTexture(property);
    }

    readonly record struct Uniform(ShaderProperty Property, int Location, UniformKind Kind, int TextureUnit, Vector4 Initial);
}
