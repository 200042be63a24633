namespace Engine.Drawing;

/// <summary>A part of a mesh that is to be drawn with one material.</summary>
/// <remarks>Parts of a lower <see cref="Depth"/> are drawn first, so that what they hide isn't shaded.</remarks>
readonly record struct MeshDraw(
    MeshRenderer Renderer, Mesh Mesh, int SubMesh, Material Material, MaterialShader Shader, byte Depth)
{
    /// <summary>The sort key: by depth, then grouping what one draw call can batch.</summary>
    public long Key =>
        (long)Depth << 43
        | (long)(Shader.Order & 0x7F) << 36
        | (long)(Mesh.InstanceId & 0xFFFFF) << 16
        | (long)(SubMesh & 0xF) << 12
        | (uint)(Material.DrawOrder & 0xFFF);

    /// <summary>Both can be drawn in one call.</summary>
    public bool Joins(in MeshDraw next)
    {
        if (!ReferenceEquals(Mesh, next.Mesh) || SubMesh != next.SubMesh || Shader != next.Shader) return false;
        if (Renderer.ReceivesShadows != next.Renderer.ReceivesShadows) return false;
        if (ReferenceEquals(Material, next.Material))
            return !Shader.HasUniforms || (Renderer.OverridesOrNone == null && next.Renderer.OverridesOrNone == null);
        return !Shader.HasUniforms && Material.State == next.Material.State;
    }

    /// <summary>The same, when nothing but the shape matters.</summary>
    public bool JoinsAsShadow(in MeshDraw next) =>
        ReferenceEquals(Mesh, next.Mesh) && SubMesh == next.SubMesh
        && Shader == next.Shader && Material.Cull == next.Material.Cull;
}
