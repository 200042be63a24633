using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Moves the joints of a chain. They hold together against pulls only, and don't sink into the ground.</summary>
public sealed partial class WagonChain
{
    const float SubstepRate = 120;

    /// <summary>In seconds: a frame that takes longer counts as this long.</summary>
    const float MaxFrameStep = 0.05f;

    // Steps simulated to settle a chain before it is first shown.
    const int WarmupSteps = 240;
    const float WarmupDrag = 8;

    Vector3[] m_nodes = [];

    /// <summary>The joints' positions a step ago; their velocity is implicit in the difference.</summary>
    Vector3[] m_previous = [];

    /// <summary>In seconds; 0 if the joints have no speed yet.</summary>
    float m_lastStep;

    bool IsQuiet
    {
        get
        {
            if (m_lastStep <= 0) return false;
            float most = SleepSpeed * m_lastStep;
            for (int i = 1; i < m_nodes.Length - 1; i++)
            {
                if (Vector3.DistanceSquared(m_nodes[i], m_previous[i]) > most * most) return false;
            }

            return true;
        }
    }

    void HangAtRest(Vector3 front, Vector3 rear)
    {
        for (int i = 0; i < m_nodes.Length; i++)
        {
            float share = i / (m_nodes.Length - 1f);
            m_nodes[i] = Vector3.Lerp(front, rear, share) - new Vector3(0, 4 * Geometry.Sag * share * (1 - share), 0);
        }

        StopJoints();
        m_lastStep = 0;
        for (int i = 0; i < WarmupSteps; i++) Step(1 / SubstepRate, front, rear, WarmupDrag);
        StopJoints();
    }

    void Shift(Vector3 way)
    {
        foreach (ref var node in m_nodes.AsSpan()) node += way;
        foreach (ref var node in m_previous.AsSpan()) node += way;
    }

    void FallAsleep()
    {
        StopJoints();
        m_asleep = true;
    }

    void StopJoints() => m_nodes.CopyTo(m_previous, 0);

    /// <summary>The hooks are interpolated from their last positions across the substeps.</summary>
    void Simulate(Vector3 front, Vector3 rear, float seconds)
    {
        seconds = MathF.Min(seconds, MaxFrameStep);
        if (seconds <= 0)
        {
            Solve(front, rear);
            return;
        }

        // Without the small allowance a frame of exactly two steps could count as three.
        int steps = Math.Max(1, (int)MathF.Ceiling(seconds * SubstepRate - 1e-3f));
        for (int i = 1; i <= steps; i++)
        {
            float share = (float)i / steps;
            Step(seconds / steps, Vector3.Lerp(m_lastFront, front, share),
                Vector3.Lerp(m_lastRear, rear, share), m_settings.ChainDrag);
        }
    }

    void Step(float seconds, Vector3 front, Vector3 rear, float drag)
    {
        float kept = MathF.Exp(-drag * seconds);
        if (m_lastStep > 0) kept *= seconds / m_lastStep;
        var fall = Physics.Gravity * (seconds * seconds);
        for (int i = 1; i < m_nodes.Length - 1; i++)
        {
            var node = m_nodes[i];
            m_nodes[i] += kept * (node - m_previous[i]) + fall;
            m_previous[i] = node;
        }

        m_lastStep = seconds;
        Solve(front, rear);
    }

    void Solve(Vector3 front, Vector3 rear)
    {
        int last = m_nodes.Length - 1;
        (m_nodes[0], m_nodes[last]) = (front, rear);
        int passes = Math.Max(m_settings.ChainIterations, 1);
        for (int pass = 0; pass < passes; pass++)
        {
            // Alternates the direction, so that neither end pulls harder.
            for (int i = 0; i < last; i++) Relax(pass % 2 == 0 ? i : last - 1 - i);
        }

        StayAboveGround();
    }

    /// <summary>Draws two joints together that are too far apart. The hooks stay where they are.</summary>
    void Relax(int i)
    {
        float weightA = i == 0 ? 0 : 1, weightB = i + 1 == m_nodes.Length - 1 ? 0 : 1, weight = weightA + weightB;
        var way = m_nodes[i + 1] - m_nodes[i];
        float distance = way.Length();
        if (weight == 0 || distance <= Geometry.Pitch) return;
        way *= (distance - Geometry.Pitch) / (weight * distance);
        m_nodes[i] += weightA * way;
        m_nodes[i + 1] -= weightB * way;
    }

    void StayAboveGround()
    {
        float floor = MathF.Max(m_front.GroundY, m_rear.GroundY) + Geometry.FloorOffset;
        if (float.IsNegativeInfinity(floor)) return;
        for (int i = 1; i < m_nodes.Length - 1; i++)
        {
            ref var node = ref m_nodes[i];
            if (node.Y >= floor) continue;
            node.Y = floor;
            var rubbed = (m_previous[i] + node) / 2;
            m_previous[i] = new Vector3(rubbed.X, floor, rubbed.Z);
        }
    }
}
