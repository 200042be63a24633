using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Creates a copy of a mesh renderer with a material that can fade.</summary>
static class FadingTwin
{
    static readonly ShaderProperty s_alpha = new("_Alpha");

    /// <summary>False if the source shows nothing.</summary>
    public static bool AddTo(List<MeshRenderer> twins, MeshRenderer source, string name, Material material, ShadowMode shadows)
    {
        if (source.Mesh == null) return false;
        var twin = new SceneObject(name, source.Owner) { Layer = source.Owner.Layer }.Add<MeshRenderer>();
        (twin.Mesh, twin.Material, twin.Shadows, twin.ReceivesShadows) = (source.Mesh, material, shadows, false);
        (twin.SortingLayer, twin.SortingOrder) = (source.SortingLayer, source.SortingOrder);
        twins.Add(twin);
        return true;
    }

    public static void SetAlpha(List<MeshRenderer> twins, float alpha)
    {
        foreach (var twin in twins)
        {
            if (twin != null) twin.Overrides.Set(s_alpha, Math.Clamp(alpha, 0, 1));
        }
    }
}
