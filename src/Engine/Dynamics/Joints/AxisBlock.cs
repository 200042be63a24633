using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>Three axes of a joint, solved as one block.</summary>
struct AxisBlock
{
    /// <summary>The share of an error that a hard joint corrects in one substep.</summary>
    const float HardCorrection = 0.1f;

    JMatrix m_mass;
    JVector m_bias;
    float m_softness;

    /// <summary>The impulse accumulated in the current substep; it warm-starts the next one.</summary>
    public JVector Impulse { get; private set; }

    public bool IsHolding { get; private set; }

    /// <param name="resistance">The inverse effective mass along the axes.</param>
    /// <param name="error">To be brought to zero.</param>
    public void Prepare(JMatrix resistance, in JVector error, JointRules.Spring spring, float seconds)
    {
        float rate = HardCorrection / seconds;
        m_softness = 0;
        if (spring.Stiffness > 0 || spring.Damping > 0)
        {
            float strength = spring.Damping + seconds * spring.Stiffness;
            m_softness = 1 / (seconds * strength);
            rate = spring.Stiffness / strength;
        }

        m_bias = error * rate;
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
        var push = wanted - Impulse;
        Impulse += push;
        return push;
    }
}
