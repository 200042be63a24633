using System.Text.Json.Nodes;

namespace Core.Gameplay;

/// <summary>A platform's motion settings in a level document.</summary>
public partial class Platform
{
    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        if (m_rotate)
        {
            data["rotate"] = true;
            data["rotSpeed"] = m_rotateSpeed;
            data["rotAxis"] = m_rotateAxis.ToJson();
        }

        Write(data, "moveX", m_moveX);
        Write(data, "moveY", m_moveY);
        Write(data, "moveZ", m_moveZ);
        if (MovesHorizontally || MovesVertically) data["easeTime"] = m_directionEaseTime;
        if (Animated) data["startup"] = m_startupTime;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_rotate = data.ReadBool("rotate", m_rotate);
        m_rotateSpeed = data.ReadFloat("rotSpeed", m_rotateSpeed);
        m_rotateAxis = data.ReadVector("rotAxis", m_rotateAxis);
        Read(data, "moveX", m_moveX);
        Read(data, "moveY", m_moveY);
        Read(data, "moveZ", m_moveZ);
        m_directionEaseTime = data.ReadFloat("easeTime", m_directionEaseTime);
        m_startupTime = data.ReadFloat("startup", m_startupTime);
    }

    static void Write(JsonObject data, string key, Oscillation way)
    {
        if (!way.Enabled) return;
        data[key] = new JsonObject { ["min"] = way.Min, ["max"] = way.Max, ["speed"] = way.Speed, ["dir"] = way.Direction };
    }

    /// <summary>An oscillation whose key is present is enabled.</summary>
    static void Read(JsonObject data, string key, Oscillation way)
    {
        if (data[key] is not JsonObject values) return;
        way.Enabled = true;
        way.Min = values.ReadFloat("min", way.Min);
        way.Max = values.ReadFloat("max", way.Max);
        way.Speed = values.ReadFloat("speed", way.Speed);
        way.Direction = values.ReadFloat("dir", way.Direction) < 0 ? -1 : 1;
    }
}
