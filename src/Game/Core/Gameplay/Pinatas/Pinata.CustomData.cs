using System.Text.Json.Nodes;

namespace Core.Gameplay;

/// <summary>A pinata's settings in a level document.</summary>
public sealed partial class Pinata
{
    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["pinataScale"] = m_scale;
        data["pinataExplosionForce"] = m_firstContactExplosionForce;
        data["pinataExplosionRadius"] = m_firstContactExplosionRadius;
        data["pinataExplosionUpwards"] = m_firstContactExplosionUpwards;
        data["pinataKillBlastForce"] = m_killBlastForce;
        data["pinataKillBlastRadius"] = m_killBlastRadius;
        data["pinataKillBlastUpwards"] = m_killBlastUpwards;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_scale = data.ReadFloat("pinataScale", m_scale);
        m_firstContactExplosionForce = data.ReadFloat("pinataExplosionForce", m_firstContactExplosionForce);
        m_firstContactExplosionRadius = data.ReadFloat("pinataExplosionRadius", m_firstContactExplosionRadius);
        m_firstContactExplosionUpwards = data.ReadFloat("pinataExplosionUpwards", m_firstContactExplosionUpwards);
        m_killBlastForce = data.ReadFloat("pinataKillBlastForce", m_killBlastForce);
        m_killBlastRadius = data.ReadFloat("pinataKillBlastRadius", m_killBlastRadius);
        m_killBlastUpwards = data.ReadFloat("pinataKillBlastUpwards", m_killBlastUpwards);
    }
}
