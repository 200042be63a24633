using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Paints a piece of ground before the foot of each pole, so that the pole stands in the ground and not on it. What lies in
/// the sand can be given one, too.
/// </summary>
public sealed partial class GroundPatches : Component
{
    /// <summary>All patches are drawn behind the rest of the scene: heaps before poles, and traces behind both.</summary>
    public const int HeapBandTop = -1, HeapBandFloor = -1000, PoleSortingOrder = -1001, TraceSortingOrder = -1002;

    const float GroundLookupInterval = 1;

    static readonly ShaderProperty s_shadowAlphaId = GroundMaterial.ShadowAlphaValue;

    /// <summary>Its picture is what the ground looks like.</summary>
    [Authored] SpriteRenderer? m_background;

    [Authored] float m_floorHeight = 0.05f;

    /// <summary>The shape of a patch. Without it there are none.</summary>
    [Authored] Sprite? m_patch;

    [Authored] List<Sprite> m_patchVariants = [];
    [Authored] Material? m_material;

    /// <summary>Lets patches hide what lies behind them.</summary>
    [Authored] Material? m_depthMaterial;

    [Authored] Color m_color = Color.White;
    [Authored] float m_scale = 1;
    [Authored] Vector3 m_anchorOffset;

    /// <summary>How far before the pole its patch stands.</summary>
    [Authored] float m_depthMargin = 0.15f;

    [Authored] float m_fallbackPoleHalfWidth = 0.5f;

    /// <summary>The share of a heap's height that it rises out of the ground with.</summary>
    [Authored] float m_heapRisePivot;

    [Authored] DebugView m_debugView;

    Ground? m_ground;
    MeshRenderer? m_groundRenderer;
    double m_nextGroundLookup;

    public enum DebugView { Off, Mask, Painting, Shadow, Hidden }

    public override void OnLateUpdate()
    {
        var camera = LevelController.Instance != null ? LevelController.Instance.GameplayCamera : null;
        if (camera == null) camera = Camera.Main;
        if (camera == null || m_patch == null || m_material == null || !PushBackground()) Clear();
        else SyncPatches(camera);
    }

    public override void OnDisable() => Clear();

    public override void OnDestroy()
    {
        foreach (var mesh in m_meshes.Values) mesh.Destroy();
        m_meshes.Clear();
    }

    public void Clear()
    {
        foreach (var patch in m_patches.Values) patch.Destroy();
        m_patches.Clear();
    }

    /// <summary>Tells all patches what the ground looks like and where. False if there is nothing to tell.</summary>
    bool PushBackground()
    {
        if (m_background == null || m_background.Sprite == null) return false;
        var (sprite, place) = (m_background.Sprite, m_background.Owner);
        var box = Bounds.Around(new Vector3((new Vector2(0.5f) - sprite.Pivot) * sprite.Size, 0), new Vector3(sprite.Size, 0));
        var scale = place.LossyScale;
        var globals = ShaderValues.Global;
        var area = sprite.TextureCoordinates;
        globals.Set(PatchValues.Background, sprite.Texture);
        globals.Set(PatchValues.PlaneOrigin, new Vector4(place.ToWorld(box.Center), 0));
        globals.Set(PatchValues.PlaneRight, new Vector4(m_background.FlipX ? -place.Right : place.Right, box.Size.X * scale.X));
        globals.Set(PatchValues.PlaneUp, new Vector4(m_background.FlipY ? -place.Up : place.Up, box.Size.Y * scale.Y));
        globals.Set(PatchValues.UvRect, new Vector4(area.X, area.Y, area.Z - area.X, area.W - area.Y));
        globals.Set(PatchValues.Floor, new Vector4(m_floorHeight, FloorShadowAlpha(), 0, 0));
        globals.Set(PatchValues.Debug, (float)m_debugView);
        return true;
    }

    float FloorShadowAlpha()
    {
        if (m_groundRenderer == null) FindGround();
        if (m_groundRenderer == null || !m_groundRenderer.IsActiveAndEnabled || m_groundRenderer.Material == null) return 0;
        return Math.Clamp(m_groundRenderer.Material.Values.GetFloat(s_shadowAlphaId), 0, 1);
    }

    void FindGround()
    {
        if (Time.UnscaledNow < m_nextGroundLookup) return;
        m_nextGroundLookup = Time.UnscaledNow + GroundLookupInterval;
        m_ground = Scenes.FindComponent<Ground>(includeInactive: true);
        m_groundRenderer = m_ground != null ? m_ground.Renderer : null;
    }
}
