using System.Text.Json.Nodes;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>A hammer's settings in a level document.</summary>
public partial class Hammer
{
    const float DefaultRodLength = 5;

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["cycleDur"] = m_cycleDuration;
        if (m_startPhase != 0) data["startPhase"] = m_startPhase;
        WriteUnless(data, "hammer1Scale", m_hammer1Scale, 1);
        WriteUnless(data, "hammer2Scale", m_hammer2Scale, 1);
        WriteUnless(data, "rodDiameter", m_rodDiameter, 1);
        WriteUnless(data, "rodLength", m_rodLength, DefaultRodLength);
        data["twoHeads"] = m_showTwoHeads;
        var curve = new JsonArray();
        foreach (float sample in m_samples.Length == SampleCount ? m_samples : BakeSamples()) curve.Add(sample);
        data["curve"] = curve;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_cycleDuration = data.ReadFloat("cycleDur", m_cycleDuration);
        m_startPhase = data.ReadFloat("startPhase", m_startPhase);
        m_hammer1Scale = data.ReadFloat("hammer1Scale", m_hammer1Scale);
        m_hammer2Scale = data.ReadFloat("hammer2Scale", m_hammer2Scale);
        m_rodDiameter = data.ReadFloat("rodDiameter", m_rodDiameter);
        m_rodLength = data.ReadFloat("rodLength", m_rodLength);
        m_showTwoHeads = data.ReadBool("twoHeads", m_showTwoHeads);
        if (data["curve"] is JsonArray { Count: > 1 } curve)
            m_samples = [.. curve.Select(static sample => CustomData.ToFloat(sample, 0))];
    }

    static void WriteUnless(JsonObject data, string key, float value, float usual)
    {
        if (!Mathx.Approximately(value, usual)) data[key] = value;
    }
}
