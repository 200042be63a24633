using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>A rod with one or two heads that swings to and fro and knocks aside whatever it meets.</summary>
public class Hammer : Entity
{
    const int SampleCount = 64;
    const float DefaultRodLength = 5;

    /// <summary>Of a head at its usual size, whose middle is the end of the rod.</summary>
    static readonly Vector3 s_headSize = new(2, 1.4f, 1.4f);

    /// <summary>The swing over one cycle, in turns.</summary>
    [Authored] Curve m_rotationCurve = new(new CurveKey(0, 1 / 6f), new CurveKey(0.5f, -1 / 6f), new CurveKey(1, 1 / 6f));

    /// <summary>Seconds per swing cycle; at 0 the hammer stands still.</summary>
    [Authored] float m_cycleDuration = 3.5f;

    /// <summary>The share of the cycle that has passed when the level begins.</summary>
    [Authored] float m_startPhase;

    [Authored] Rigidbody? m_rb;

    /// <summary>Where the heads sit on the rod. Each holds its half of it.</summary>
    [Authored] SceneObject m_hammer1Slot = null!;

    [Authored] SceneObject m_hammer2Slot = null!;

    /// <summary>The heads themselves.</summary>
    [Authored] SceneObject m_hammer1ScalePivot = null!;

    [Authored] SceneObject m_hammer2ScalePivot = null!;
    [Authored] SceneObject m_rodTransform = null!;
    [Authored] float m_hammer1Scale = 1;
    [Authored] float m_hammer2Scale = 1;

    /// <summary>Relative to a head of size 1.</summary>
    [Authored] float m_rodDiameter = 1;

    [Authored] float m_rodLength = 5;
    [Authored] bool m_showTwoHeads;

    float[]? m_samples;

    Quaternion m_baseRotation;
    Vector3 m_axis;
    float m_phase;

    /// <summary>The hub, and the heads wherever they swing.</summary>
    public override Bounds Reach
    {
        get
        {
            var end = new Vector3(0, m_rodLength / 2, 0);
            var low = Bounds.Around(-end, s_headSize * m_hammer1Scale);
            var high = m_showTwoHeads ? Bounds.Around(end, s_headSize * m_hammer2Scale) : low;
            var reach = Bounds.Around(Owner.Position, Vector3.One);
            foreach (float turns in Samples)
            {
                var place = Matrix4x4.CreateRotationZ(turns * MathF.Tau) * Owner.LocalToWorld;
                reach = reach.Union(low.Transform(place)).Union(high.Transform(place));
            }

            return reach;
        }
    }

    /// <summary>The curve as it is played. A level can bring its own.</summary>
    float[] Samples => m_samples ??= BakeSamples();

    public override void OnStart()
    {
        ApplyScales();
        if (m_rb == null) return;
        m_baseRotation = m_rb.Rotation;
        m_axis = Vector3.Transform(Vector3.UnitZ, m_baseRotation);
        m_phase = Math.Clamp(m_startPhase, 0, 1);
        m_rb.Rotation = SwungRotation();
    }

    public override void OnPhysicsStep()
    {
        if (m_rb == null || m_cycleDuration <= 0 || Physics.IsSteppedByScript || Level.IsHeld(Owner)) return;
        m_phase += Time.PhysicsStep / m_cycleDuration;
        m_phase -= MathF.Floor(m_phase);
        m_rb.TurnTo(SwungRotation());
    }

    /// <summary>The swing's angle at a phase of the cycle, in degrees.</summary>
    public float Angle(float phase)
    {
        float place = Math.Clamp(phase, 0, 1) * (Samples.Length - 1);
        int i = Math.Min((int)place, Samples.Length - 1), next = Math.Min(i + 1, Samples.Length - 1);
        return float.Lerp(Samples[i], Samples[next], place - i) * 360;
    }

    Quaternion SwungRotation() => Quaternion.CreateFromAxisAngle(m_axis, Angle(m_phase) * Angles.ToRadians) * m_baseRotation;

    float[] BakeSamples()
    {
        var samples = new float[SampleCount];
        for (int i = 0; i < SampleCount; i++) samples[i] = m_rotationCurve.Evaluate(i / (SampleCount - 1f));
        return samples;
    }

    /// <summary>The heads sit at the ends of the stretched rod, but are not stretched with it.</summary>
    void ApplyScales()
    {
        var body = m_rb != null ? m_rb.Owner : Owner;
        m_hammer1ScalePivot.SetParent(body);
        m_hammer2ScalePivot.SetParent(body);
        m_hammer1ScalePivot.LocalScale = new Vector3(m_hammer1Scale);
        m_hammer2ScalePivot.LocalScale = new Vector3(m_hammer2Scale);
        float diameter = (m_hammer1Scale + m_hammer2Scale) / 2 * m_rodDiameter;
        m_rodTransform.LocalScale = new Vector3(diameter, m_rodLength, diameter);
        PutInto(m_hammer1Slot, m_hammer1ScalePivot, Quaternion.Identity);
        PutInto(m_hammer2Slot, m_hammer2ScalePivot, new Quaternion(0, 0, 1, 0));
        m_hammer2Slot.SetActive(m_showTwoHeads);
    }

    static void PutInto(SceneObject slot, SceneObject head, Quaternion rotation)
    {
        head.SetParent(slot);
        head.LocalPosition = Vector3.Zero;
        head.LocalRotation = rotation;
    }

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
        foreach (float sample in Samples.Length == SampleCount ? Samples : BakeSamples()) curve.Add(sample);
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
