using System.Runtime.InteropServices;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Draws a mesh with the object's transform.</summary>
public sealed class MeshRenderer : Renderer, ISortedDrawable
{
    static readonly List<MeshRenderer> s_renderers = [];

    Mesh? m_mesh;
    int m_boundsVersion;

    [Authored]
    public Mesh? Mesh
    {
        get => m_mesh;
        set
        {
            m_mesh = value;
            ForgetBounds();
        }
    }

    [Authored] public ShadowMode Shadows { get; set; } = ShadowMode.On;

    /// <summary>Shadows of others fall on it.</summary>
    [Authored] public bool ReceivesShadows { get; set; } = true;

    /// <summary>Below 1 for what fades, on top of what the materials say. The materials must be transparent.</summary>
    public float Opacity { get; set; } = 1;

    /// <summary>Where its parts stand in the list of the picture that is being drawn.</summary>
    internal int FirstTransparentDraw { get; set; }

    internal static ReadOnlySpan<MeshRenderer> All => CollectionsMarshal.AsSpan(s_renderers);

    public override void OnEnable() => s_renderers.Add(this);

    public override void OnDisable() => s_renderers.Remove(this);

    /// <summary>
    /// For a hidden mesh that will appear while the player looks, or a material that it will change to. The next picture draws it
    /// without size, since software OpenGL compiles a shader only with the first draw call.
    /// </summary>
    public void Prepare(Material material) => SceneRenderer.Prepare(this, material);

    void ISortedDrawable.Draw(in DrawContext context) => CameraLoop.Scene.DrawTransparent(this);

    /// <summary>Takes note of a mesh whose vertices have changed.</summary>
    internal void CheckBounds()
    {
        if (m_mesh == null || m_mesh.BoundsVersion == m_boundsVersion) return;
        m_boundsVersion = m_mesh.BoundsVersion;
        ForgetBounds();
    }

    internal Material? MaterialOf(int subMesh) =>
        Materials.Length == 0 ? null : Materials[Math.Min(subMesh, Materials.Length - 1)];

    protected override Bounds Measure() => m_mesh != null ? m_mesh.Bounds : default;
}
