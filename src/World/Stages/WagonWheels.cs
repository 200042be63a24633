using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Rolls the wheels of a wagon as far as it goes, and lets them leave ruts in sand.</summary>
public sealed class WagonWheels : Component
{
    /// <summary>Squared distance: a wagon that moves further in one frame was teleported, and its wheels don't roll.</summary>
    internal const float TeleportDistance = 2.5f * 2.5f;

    /// <summary>Squared distance per frame below which a wheel is at rest.</summary>
    const float AtRest = 1e-10f;

    [Authored] MeshRenderer[] m_wheels = [];

    List<WagonWheel>? m_state;

    /// <summary>The wheels' previous positions are unknown and must be read again.</summary>
    bool m_resync = true;

    public override void OnEnable() => m_resync = true;

    public override void OnDisable()
    {
        if (m_state == null) return;
        foreach (var wheel in m_state)
        {
            if (wheel.Node != null) wheel.Show(Quaternion.Identity);
        }
    }

    public override void OnLateUpdate()
    {
        m_state ??= FindWheels();
        foreach (var wheel in m_state)
        {
            if (wheel.Node != null) Roll(wheel);
        }

        m_resync = false;
    }

    List<WagonWheel> FindWheels()
    {
        var wheels = new List<WagonWheel>();
        foreach (var renderer in m_wheels)
        {
            if (renderer != null && renderer.Mesh != null) wheels.Add(new WagonWheel(renderer));
        }

        return wheels;
    }

    void Roll(WagonWheel wheel)
    {
        var wagon = wheel.Node.Parent!;
        var centre = wagon.ToWorld(wheel.LocalCentre);
        var travel = centre - wheel.LastCentre;
        wheel.LastCentre = centre;
        bool jumped = m_resync || travel.LengthSquared() > TeleportDistance;
        if (jumped) travel = default;
        if (wheel.Digging) DigRut(wheel, centre, travel, jumped);
        if (travel == default) return;

        var axle = wagon.VectorToWorld(wheel.Axle);
        axle = axle.LengthSquared() > 1e-10f ? Vector3.Normalize(axle) : default;
        float rolled = Vector3.Dot(axle, Vector3.Cross(Vector3.UnitY, travel));
        wheel.Angle = Angles.Positive(wheel.Angle + rolled / wheel.Radius * Angles.ToDegrees);
        wheel.Show(Quaternion.CreateFromAxisAngle(wheel.Axle, wheel.Angle * Angles.ToRadians));
    }

    /// <summary>Digs the rut in steps, and the remainder once the wheel stops.</summary>
    static void DigRut(WagonWheel wheel, Vector3 centre, Vector3 travel, bool jumped)
    {
        var sand = SandTerrain.Active;
        if (sand != null && !jumped)
        {
            var way = centre - wheel.RutFrom;
            float distance = MathF.Sqrt(way.X * way.X + way.Z * way.Z);
            bool hasHalted = travel.LengthSquared() < AtRest && distance > 0.001f;
            if (distance < sand.RutStep && !hasHalted) return;
            float depth = sand.FloorHeight - (centre.Y - wheel.Radius);
            if (depth > 0) wheel.Digging = sand.DigRut(wheel.RutFrom, centre, wheel.HalfTread, depth);
        }

        wheel.RutFrom = centre;
    }
}
