using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Blades in the ball's way, on a rail from above. They can spin, and travel to and fro.</summary>
public class Blocker : Entity
{
    /// <summary>From tip to tip, at their usual size.</summary>
    const float BladeWidth = 6;

    /// <summary>In degrees a second about the blades' own z axis.</summary>
    [Authored] float m_rotateSpeed;

    /// <summary>From where the blocker was placed, in the world's axes.</summary>
    [Authored] Vector3 m_travel;

    /// <summary>Seconds of travel in one direction.</summary>
    [Authored] float m_travelDuration = 1;

    /// <summary>The share of the travel that is done when the level begins.</summary>
    [Authored] float m_startPhase;

    /// <summary>The share of a full turn that is done when the level begins.</summary>
    [Authored] float m_rotationStartPhase;

    [Authored] SceneObject? m_bladeScalePivot;

    /// <summary>Scale of the blades across their plane.</summary>
    [Authored] float m_bladeScale = 1;

    [Authored] Rigidbody? m_rb;

    /// <summary>Goes along with the blades, but doesn't turn.</summary>
    [Authored] SceneObject? m_rail;

    /// <summary>The start of the travel in the parent's space, so that it moves with the stage.</summary>
    Vector3 m_baseLocal;

    float m_way;
    int m_direction = 1;

    public override Bounds Reach
    {
        get
        {
            var blades = Bounds.Around(Owner.Position, new Vector3(BladeWidth * m_bladeScale) with { Z = 0 });
            return blades.Union(blades.Moved(m_travel));
        }
    }

    bool Travels => m_travel.LengthSquared() >= 1e-10f;

    public override void OnStart()
    {
        if (m_rb == null) return;
        m_way = Math.Clamp(m_startPhase, 0, 1);
        m_direction = m_way < 1 ? 1 : -1;
        m_baseLocal = m_rb.Owner.LocalPosition;
        if (m_way > 0) m_rb.Position += m_way * m_travel;
        if (m_rotationStartPhase != 0) m_rb.Rotation = Turned(m_rb, Math.Clamp(m_rotationStartPhase, 0, 1) * 360);
        if (m_bladeScalePivot != null) m_bladeScalePivot.LocalScale = new Vector3(m_bladeScale, m_bladeScale, 1);
    }

    public override void OnPhysicsStep()
    {
        if (m_rb == null || Physics.IsSteppedByScript || Level.IsHeld(Owner)) return;
        if (Travels && m_travelDuration > 0) Travel(m_rb);
        if (m_rotateSpeed != 0) m_rb.TurnTo(Turned(m_rb, Time.PhysicsStep * m_rotateSpeed));
    }

    public override void OnUpdate()
    {
        if (m_rb != null && m_rail != null && Travels) m_rail.Position = m_rb.Owner.Position;
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        if (m_rotateSpeed != 0) data["rotSpeed"] = m_rotateSpeed;
        if (Travels)
        {
            data["travel"] = m_travel.ToJson();
            data["travelDur"] = m_travelDuration;
            if (m_startPhase != 0) data["startPhase"] = m_startPhase;
        }

        if (m_rotationStartPhase != 0) data["rotStartPhase"] = m_rotationStartPhase;
        if (!Mathx.Approximately(m_bladeScale, 1)) data["bladeScale"] = m_bladeScale;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_rotateSpeed = data.ReadFloat("rotSpeed", m_rotateSpeed);
        m_rotationStartPhase = data.ReadFloat("rotStartPhase", m_rotationStartPhase);
        if (data["travel"] is JsonObject)
        {
            m_travel = data.ReadVector("travel", Vector3.Zero);
            m_travelDuration = data.ReadFloat("travelDur", m_travelDuration);
            m_startPhase = data.ReadFloat("startPhase", m_startPhase);
        }

        m_bladeScale = data.ReadFloat("bladeScale", m_bladeScale);
    }

    void Travel(Rigidbody body)
    {
        m_way += Time.PhysicsStep * m_direction / m_travelDuration;
        if (m_way > 1) (m_way, m_direction) = (2 - m_way, -1);
        else if (m_way < 0) (m_way, m_direction) = (-m_way, 1);
        m_way = Math.Clamp(m_way, 0, 1);
        var parent = body.Owner.Parent;
        body.MoveTo((parent != null ? parent.ToWorld(m_baseLocal) : m_baseLocal) + m_way * m_travel);
    }

    static Quaternion Turned(Rigidbody body, float degrees) =>
        body.Rotation * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees * Angles.ToRadians);
}
