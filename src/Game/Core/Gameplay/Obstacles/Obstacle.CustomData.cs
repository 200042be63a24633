using System.Text.Json.Nodes;

namespace Core.Gameplay;

/// <summary>A toy's settings in a level document.</summary>
public partial class Obstacle
{
    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["randomYaw"] = m_applyRandomRotation;
        m_levelPhysics?.Write(data, m_useAnalyticInertia);
    }

    /// <summary>Only a level that gives a mass overrides the physics.</summary>
    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_applyRandomRotation = data.ReadBool("randomYaw", m_applyRandomRotation);
        if (!data.ContainsKey("physicsMass")) return;
        m_levelPhysics ??= new LevelPhysics();
        m_levelPhysics.Read(data);
        m_useAnalyticInertia = data.ReadBool("physicsAnalyticInertia", m_useAnalyticInertia);
    }
}
