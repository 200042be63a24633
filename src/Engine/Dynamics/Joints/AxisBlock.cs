using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>Three axes of a joint, solved as one block: each is locked, limited on one side or free.</summary>
struct AxisBlock
{
    /// <summary>The share of an error that a hard joint corrects in one substep.</summary>
    const float HardCorrection = 0.1f;

    JMatrix m_mass;
    JVector m_bias;
    JVector m_lowest;
    JVector m_highest;
    float m_softness;

    /// <summary>The impulse accumulated in the current substep; it warm-starts the next one.</summary>
    public JVector Impulse { get; private set; }

    /// <summary>At least one axis is constrained.</summary>
    public bool IsHolding { get; private set; }

    /// <summary>Finds out which axes are beyond their limits.</summary>
    /// <param name="resistance">The inverse effective mass along the axes.</param>
    public void Prepare(JMatrix resistance, JVector value, JVector least, JVector most, JointRules.Spring spring, float seconds)
    {
        float rate = HardCorrection / seconds;
        m_softness = 0;
        if (spring.Stiffness > 0 || spring.Damping > 0)
        {
            float strength = spring.Damping + seconds * spring.Stiffness;
            m_softness = 1 / (seconds * strength);
            rate = spring.Stiffness / strength;
        }

        var impulse = Impulse;
        ref var r = ref resistance;
        int held = 0;
        held += PrepareAxis(
            0, value.X, least.X, most.X, rate, ref r, ref m_bias.X, ref m_lowest.X, ref m_highest.X, ref impulse.X);
        held += PrepareAxis(
            1, value.Y, least.Y, most.Y, rate, ref r, ref m_bias.Y, ref m_lowest.Y, ref m_highest.Y, ref impulse.Y);
        held += PrepareAxis(
            2, value.Z, least.Z, most.Z, rate, ref r, ref m_bias.Z, ref m_lowest.Z, ref m_highest.Z, ref impulse.Z);
        Impulse = impulse;
        IsHolding = held > 0;
        if (!IsHolding) return;
        resistance.M11 += m_softness;
        resistance.M22 += m_softness;
        resistance.M33 += m_softness;
        IsHolding = JMatrix.Inverse(resistance, out m_mass);
    }

    public void Fade(float share) => Impulse *= share;

    /// <summary>The impulse that is still needed at the given relative speed.</summary>
    public JVector Solve(in JVector speed)
    {
        var wanted = Impulse - JVector.Transform(speed + m_bias + Impulse * m_softness, m_mass);
        var push = JVector.Max(m_lowest, JVector.Min(m_highest, wanted)) - Impulse;
        Impulse += push;
        return push;
    }

    static int PrepareAxis(int axis, float value, float least, float most, float rate, ref JMatrix resistance,
        ref float bias, ref float lowest, ref float highest, ref float impulse)
    {
        (lowest, highest) = (0, 0);
        bool isLocked = least == most;
        if (isLocked || value <= least) (bias, highest) = ((value - least) * rate, float.MaxValue);
        if (isLocked || value >= most) (bias, lowest) = ((value - most) * rate, -float.MaxValue);
        if (lowest != highest)
        {
            impulse = Math.Clamp(impulse, lowest, highest);
            return 1;
        }

        Detach(ref resistance, axis);
        (bias, impulse) = (0, 0);
        return 0;
    }

    /// <summary>Decouples a free axis from the others.</summary>
    static void Detach(ref JMatrix matrix, int axis)
    {
        switch (axis)
        {
            case 0:
                (matrix.M11, matrix.M12, matrix.M13, matrix.M21, matrix.M31) = (1, 0, 0, 0, 0);
                break;
            case 1:
                (matrix.M22, matrix.M12, matrix.M32, matrix.M21, matrix.M23) = (1, 0, 0, 0, 0);
                break;
            default:
                (matrix.M33, matrix.M13, matrix.M23, matrix.M31, matrix.M32) = (1, 0, 0, 0, 0);
                break;
        }
    }
}
