using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Paints a piece of ground in front of the foot of each pole, so that the pole stands in the ground and not on it. What lies in
/// the sand can be given one, too.
/// </summary>
[ExecutionOrder(ArenaSpace.FloorOrder)]
public sealed partial class GroundPatches : Component
{
    /// <summary>All patches are drawn behind the rest of the scene: heaps before poles, and traces behind both.</summary>
    public const int HeapBandTop = -1, HeapBandFloor = -1000, PoleSortingOrder = -1001, TraceSortingOrder = -1002;

    /// <summary>Supplies the ground's texture.</summary>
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

    /// <summary>How far in front of the pole its patch stands.</summary>
    [Authored] float m_depthMargin = 0.15f;

    [Authored] float m_fallbackPoleHalfWidth = 0.5f;

    /// <summary>The share of a heap's height that it rises out of the ground with.</summary>
    [Authored] float m_heapRisePivot = 0.2f;

    [Authored] DebugView m_debugView;

    readonly GroundLookup m_ground = new();

    public enum DebugView { Off, Mask, Painting, Shadow, Hidden }

    public override void OnLateUpdate()
    {
        var camera = ArenaSpace.Camera;
        if (camera == null || m_patch == null || m_material == null || !PushBackground())
        {
            Clear();
            return;
        }

        SyncPatches(camera);
        SyncMounds(camera);
    }

    public override void OnDisable() => Clear();

    public override void OnDestroy()
    {
        foreach (var mesh in m_meshes.Values) mesh.Destroy();
        m_meshes.Clear();
    }

    public void Clear()
    {
        foreach (var patch in m_patches.Values.SelectMany(static patches => patches)) patch.Destroy();
        m_patches.Clear();
        while (m_mounds.Count > 0) RemoveMound(m_mounds.Count - 1);
    }

    bool PushBackground()
    {
        var floor = m_ground.Renderer;
        ShaderValues.Global.Set(PatchValues.Debug, (float)m_debugView);
        return GroundPainting.Push(
            m_background, m_floorHeight, floor != null && floor.IsActiveAndEnabled ? m_ground.ShadowAlpha : 0);
    }
}
