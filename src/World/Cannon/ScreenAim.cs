using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Input;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>From a point on the screen to a point in the world that the ball can be sent to.</summary>
/// <param name="deadZone">The share of the screen below which no tap shoots, while no tables are known.</param>
sealed class ScreenAim(BallController cannon, float deadZone)
{
    /// <summary>A table hit whose normal is flatter than this is a side, not a top.</summary>
    const float TopFaceMinNormalY = 0.5f;

    /// <summary>The aim's offset from the surface is scaled by this sideways.</summary>
    const float SideOffset = 0.2f;

    /// <summary>A table so near to a toy's bounds touches it.</summary>
    const float TouchReach = 0.1f;

    readonly Collider[] m_touched = new Collider[8];
    readonly int m_aimMask = ~Layers.Mask("Ball", "Ground", "BrokenPieces");
    readonly int m_platformMask = Layers.Mask("LevelPlatform");
    IReadOnlyList<Table>? m_tables;
    Camera? m_camera;
    Bounds m_toysBelow = Bounds.Empty;

    /// <inheritdoc cref="BallController.SetBottomDeadZone"/>
    public void SetTables(IReadOnlyList<Table>? tables, Camera? camera, Bounds toysBelow) =>
        (m_tables, m_camera, m_toysBelow) = (tables, camera, toysBelow);

    /// <summary>A mouse that is let go beside the window shoots nothing either.</summary>
    public bool IsInShootableArea(Vector2 screenPos) =>
        new Area(0, 0, Screen.Width, Screen.Height).Contains(screenPos) && screenPos.Y >= AimFloorScreenY();

    float AimFloorScreenY()
    {
        float lowest = LowestSurfaceScreenY();
        return float.IsPositiveInfinity(lowest) ? deadZone * Screen.Height : lowest;
    }

    /// <summary>The lowest screen y of the visible table tops' corners, and of toys below them; infinite if there are none.</summary>
    float LowestSurfaceScreenY()
    {
        if (m_tables == null || m_camera == null) return float.PositiveInfinity;
        float lowest = m_toysBelow.IsEmpty ? float.PositiveInfinity : LowestScreenY(m_toysBelow, m_camera);
        for (int i = 0; i < m_tables.Count; i++)
        {
            var surface = m_tables[i] != null ? m_tables[i].SurfaceRenderer : null;
            if (surface != null) lowest = MathF.Min(lowest, LowestScreenY(surface.Bounds, m_camera));
        }

        return lowest;
    }

    static float LowestScreenY(in Bounds bounds, Camera camera)
    {
        float lowest = float.PositiveInfinity;
        for (int corner = 0; corner < 8; corner++)
        {
            var seen = camera.WorldToScreen(bounds.Corner(corner));
            if (seen.Z > 0) lowest = MathF.Min(lowest, seen.Y);
        }

        return lowest;
    }

    public bool TryFindTarget(Vector2 screenPos, out Vector3 target)
    {
        target = default;
        var camera = Camera.Main;
        if (camera == null) return false;
        var ray = camera.ScreenToRay(screenPos);
        if (!Physics.Raycast(ray, out var hit, layers: m_aimMask)) return TryAimBehindTables(ray, out target);
        // Nothing can happen to a stage that waits, so a ball sent there would be lost.
        if (Level.IsHeld(hit.Collider.Owner)) return false;
        bool isPlatform = Layers.Contains(m_platformMask, hit.Collider.Owner.Layer);
        if (isPlatform && hit.Normal.Y < TopFaceMinNormalY && IsTable(hit)) return false;
        // Above a toy's top a ball would fly over it.
        target = hit.Point + hit.Normal * new Vector3(SideOffset, isPlatform ? 1 : 0, 1) * cannon.AimContactOffset;

        if (!isPlatform) target.Y = MathF.Max(target.Y, HeightOver(hit.Collider.Bounds));
        return true;
    }

    /// <summary>Where a ball passes over the tables that carry a toy, or between which it has slipped, and still hits it.</summary>
    float HeightOver(in Bounds toy)
    {
        float top = float.NegativeInfinity;
        int count = Physics.OverlapBox(toy.Center, toy.Size / 2 + new Vector3(TouchReach), Quaternion.Identity, m_touched, m_platformMask);
        foreach (var table in m_touched.AsSpan(0, count))
        {
            float height = table.Bounds.Max.Y;
            if (height < toy.Max.Y) top = MathF.Max(top, height);
        }

        Array.Clear(m_touched, 0, count);
        return MathF.Min(top + cannon.AimContactOffset, toy.Max.Y);
    }

    /// <summary>For a tap that hits nothing: aims at the level's depth, unless that point is under a table.</summary>
    bool TryAimBehindTables(in Ray ray, out Vector3 target)
    {
        target = default;
        if (m_tables != null)
        {
            for (int i = 0; i < m_tables.Count; i++)
            {
                if (m_tables[i] != null && m_tables[i].PassesUnderTop(ray, cannon.AimContactOffset)) return false;
            }
        }

        float depth = (LevelInPlay.Current != null ? LevelInPlay.Current.LevelSpawnPos.Position.Z : 0)
            - cannon.AimContactOffset;
        target = ray.At((depth - ray.Origin.Z) / ray.Direction.Z);
        return true;
    }

    static bool IsTable(in RayHit hit) =>
        Platform.FromRigidbody(hit.Body, out var platform) && platform is Table
        || hit.Collider.Owner.GetAbove<Table>(includeInactive: true) != null;
}
