using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Drawing;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>A heavy ball on a chain. It hangs motionless until a shot strikes it; then it swings into the toys.</summary>
public sealed partial class WreckingBall : Entity
{
    [Authored] Rigidbody m_anchor = null!;
    [Authored] Rigidbody m_sphere = null!;

    /// <summary>Ties the ball to the last link.</summary>
    [Authored] ConfigurableJoint m_sphereJoint = null!;

    /// <summary>Where the ball hangs at first.</summary>
    [Authored] Vector3 m_restLocalPos = new(3, -1, 0);

    /// <summary>The ball's diameter.</summary>
    [Authored] float m_ballScale = 1;

    [Authored] float m_ballMass = 30;
    [Authored] int m_segmentCount = 5;

    /// <summary>If it is longer than the straight distance, the chain sags.</summary>
    [Authored] float m_ropeLength;

    /// <summary>A link's mass, as a share of the ball's.</summary>
    [Authored] float m_segmentMassFraction = 0.15f;

    [Authored] float m_ropeRadius = 0.06f;
    [Authored] Mesh? m_segmentMesh;
    [Authored] Material? m_ropeMaterial;

    /// <summary>The ball has been struck, and swings.</summary>
    public bool Released { get; private set; }

    public override void OnStart() => RebuildAndLayout();

    public void Release()
    {
        if (Released) return;
        Released = true;
        foreach (var segment in m_segments) LetGo(segment.Body);
        LetGo(m_sphere);
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["rest"] = m_restLocalPos.ToJson();
        data["ballScale"] = m_ballScale;
        data["ballMass"] = m_ballMass;
        data["count"] = m_segmentCount;
        data["ropeLen"] = m_ropeLength;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_restLocalPos = data.ReadVector("rest", m_restLocalPos);
        m_ballScale = data.ReadFloat("ballScale", m_ballScale);
        m_ballMass = data.ReadFloat("ballMass", m_ballMass);
        m_segmentCount = (int)data.ReadFloat("count", m_segmentCount);
        m_ropeLength = data.ReadFloat("ropeLen", m_ropeLength);
    }

    static void LetGo(Rigidbody body)
    {
        body.IsKinematic = false;
        body.WakeUp();
    }
}
