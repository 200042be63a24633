using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Where the chains of a vehicle are hooked in, and what one link of them looks like.</summary>
public sealed class WagonHitch : Component
{
    [Authored] VehicleKind m_vehicle;

    /// <summary>What the vehicle carries.</summary>
    [Authored] Table? m_table;

    [Authored] SceneObject? m_front;
    [Authored] SceneObject? m_rear;

    /// <summary>Lies where the wheels touch the ground.</summary>
    [Authored] SceneObject? m_ground;

    /// <summary>Hangs at the front as long as no chain does.</summary>
    [Authored] MeshRenderer? m_staticLink;

    /// <summary>One link, along the x axis.</summary>
    [Authored] Mesh? m_linkMesh;

    [Authored] Vector3 m_linkScale = Vector3.One;

    /// <summary>How links are turned about the chain, in degrees.</summary>
    [Authored] float m_linkRoll;

    [Authored] Material[] m_linkMaterials = [];

    /// <summary>Only shown on a vehicle that is towed.</summary>
    [Authored] SceneObject[] m_leadHidden = [];

    public VehicleKind Vehicle => m_vehicle;

    public Table? Table => m_table;

    public Mesh? LinkMesh => m_linkMesh;

    public Vector3 LinkScale => m_linkScale;

    public float LinkRoll => m_linkRoll;

    public MeshRenderer? StaticLink => m_staticLink;

    public Material[] LinkMaterials => m_staticLink != null ? m_staticLink.Materials : m_linkMaterials;

    public bool IsValid => m_table != null && m_front != null && m_rear != null && m_linkMesh != null;

    /// <summary>In the world, wherever the size of the table has moved the hook. For valid hitches only.</summary>
    public Vector3 FrontPoint => m_table!.FootprintPoint(m_front!.Position);

    /// <inheritdoc cref="FrontPoint"/>
    public Vector3 RearPoint => m_table!.FootprintPoint(m_rear!.Position);

    /// <summary>The ground height below which no chain sinks; negative infinity without a ground.</summary>
    public float GroundY
    {
        get
        {
            if (m_vehicle == VehicleKind.Boat && WaterSurface.Instance != null) return WaterSurface.Instance.SurfaceHeight;
            float height = m_ground != null ? m_ground.Position.Y : float.NegativeInfinity;
            bool hasFloor = SandTerrain.Active != null && !float.IsNaN(SandTerrain.LevelFloor);
            return hasFloor ? MathF.Max(height, SandTerrain.LevelFloor) : height;
        }
    }

    /// <summary>A chain hangs at the front.</summary>
    public void SetTowed(bool towed)
    {
        if (m_staticLink != null) m_staticLink.Enabled = !towed;
    }

    /// <summary>The vehicle goes first.</summary>
    public void SetLead(bool lead)
    {
        foreach (var shown in m_leadHidden)
        {
            if (shown != null) shown.SetActive(!lead);
        }
    }
}
