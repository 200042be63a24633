using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// Sand that keeps traces: a mesh in place of the ground's own, whose middle is a height field. Mounds, craters and ruts are
/// stamped into it. It is only visual; bodies land on the flat <see cref="Ground"/>.
/// </summary>
[ExecutionOrder(ArenaSpace.FloorOrder)]
public sealed partial class SandTerrain : Component
{
    static readonly ShaderProperty s_eye = new("_SandTerrainEye"), s_eyeForward = new("_SandTerrainEyeForward");

    [Authored] Material? m_material;

    /// <summary>The picture whose texture tints the sand. Without it the terrain isn't drawn.</summary>
    [Authored] SpriteRenderer? m_background;

    /// <summary>Height of the sand above the ground.</summary>
    [Authored] float m_floorOffset = 0.01f;

    [Authored] float m_fallbackFloorHeight = 0.05f;

    readonly GroundLookup m_ground = new();
    MeshRenderer? m_renderer;
    Material? m_instance;

    /// <summary>Components that the terrain has disabled and restores when it is removed.</summary>
    Component? m_hiddenGround, m_disabledPatches;

    SceneObject? m_liftedGround;
    Vector3 m_groundAuthoredLocal;

    static SandTerrain() => FreshStart.Add(static () => (Active, LevelFloor) = (null, float.NaN));

    /// <summary>The sand of the open arena; null elsewhere.</summary>
    public static SandTerrain? Active { get; private set; }

    /// <summary>The height at which the level's wagons stand; NaN without wagons, and then the arena decides.</summary>
    public static float LevelFloor { get; set; } = float.NaN;

    public float FloorHeight { get; private set; }

    public override void OnEnable()
    {
        Active = this;
        FloorHeight = m_fallbackFloorHeight;
        m_instance = m_material != null ? new Material(m_material) { Name = $"{m_material.Name} (terrain)" } : null;
        m_renderer = ArenaSpace.AddSurface(Owner, "SandTerrain (runtime)", m_instance, receivesShadows: true);
        BuildGrid();
        BuildMesh(m_renderer.Mesh!);
        if (!Owner.TryGet<GroundPatches>(out var patches) || !patches.Enabled) return;
        (patches.Enabled, m_disabledPatches) = (false, patches);
    }

    public override void OnLateUpdate()
    {
        if (m_renderer == null) return;
        SyncGround();
        ArenaSpace.AlignToWorld(m_renderer.Owner);
        var camera = ArenaSpace.Camera;
        if (camera != null)
        {
            ShaderValues.Global.Set(s_eye, new Vector4(camera.Owner.Position, camera.Orthographic ? 1 : 0));
            ShaderValues.Global.Set(s_eyeForward, new Vector4(camera.Owner.Forward, 0));
        }

        m_renderer.Enabled = GroundPainting.Push(m_background, FloorHeight, m_ground.ShadowAlpha);
        if (!m_renderer.Enabled) return;
        SyncPoleMounds();
        Rebuild(Time.Now);
    }

    public override void OnDisable()
    {
        if (ReferenceEquals(Active, this)) Active = null;
        ForgetStamps();
        LowerGround();
        if (m_hiddenGround != null) m_hiddenGround.Enabled = true;
        if (m_disabledPatches != null) m_disabledPatches.Enabled = true;
        if (m_renderer != null) m_renderer.Owner.Destroy();
        if (m_instance != null) m_instance.Destroy();
        m_mesh.Destroy();
        (m_hiddenGround, m_disabledPatches, m_renderer, m_instance) = (null, null, null, null);
    }

    void SyncGround()
    {
        var ground = m_ground.Ground;
        if (ground == null) return;
        LiftGround(ground.Owner);
        if (MathF.Abs(ground.Height + m_floorOffset - FloorHeight) > 0.0001f)
        {
            FloorHeight = ground.Height + m_floorOffset;
            LevelOut();
            ReapplyStamps();
        }

        if (ground.Renderer != null && ground.Renderer.Enabled)
            (ground.Renderer.Enabled, m_hiddenGround) = (false, ground.Renderer);
        if (m_instance != null) m_instance.Values.Set(GroundMaterial.ShadowColorValue, ground.ShadowColor);
    }

    void LiftGround(SceneObject ground)
    {
        if (float.IsNaN(LevelFloor) || m_liftedGround != ground) LowerGround();
        if (float.IsNaN(LevelFloor)) return;
        if (m_liftedGround == null) (m_liftedGround, m_groundAuthoredLocal) = (ground, ground.LocalPosition);
        float height = LevelFloor - m_floorOffset;
        if (MathF.Abs(ground.Position.Y - height) > 0.0001f) ground.Position = ground.Position with { Y = height };
    }

    void LowerGround()
    {
        if (m_liftedGround != null) m_liftedGround.LocalPosition = m_groundAuthoredLocal;
        m_liftedGround = null;
    }
}
