using Engine.Maths;

namespace Core.Gameplay;

/// <summary>How far a platform has come on an <see cref="Oscillation"/>.</summary>
public struct Stroke
{
    /// <summary>Signed; used only while turns are eased.</summary>
    float m_velocity;

    int m_direction;

    /// <summary>A range that doesn't include 0 starts at its nearer end.</summary>
    public Stroke(Oscillation way)
    {
        m_direction = way.Direction < 0 ? -1 : 1;
        Value = Math.Clamp(0, MathF.Min(way.Min, way.Max), MathF.Max(way.Min, way.Max));
    }

    public float Value { get; private set; }

    /// <param name="way">A disabled one doesn't move.</param>
    /// <param name="easeTime">Seconds from rest to full speed, and from there to rest at the ends; 0 turns at once.</param>
    /// <param name="speedShare">Of the full speed.</param>
    public float Move(Oscillation way, float easeTime, float speedShare, float seconds)
    {
        if (!way.Enabled) return 0;
        float speed = way.Speed * speedShare;
        if (easeTime <= 0)
        {
            Value += speed * m_direction * seconds;
        }
        else
        {
            float acceleration = speed / easeTime;
            if (acceleration < 1e-6f) return Value;
            float left = MathF.Abs((m_direction > 0 ? way.Max : way.Min) - Value);
            bool mustBrake = left <= m_velocity * m_velocity / (2 * acceleration);
            m_velocity = Mathx.MoveTowards(MathF.Abs(m_velocity), mustBrake ? 0 : speed, acceleration * seconds) * m_direction;
            Value += m_velocity * seconds;
        }

        TurnAtEnds(way, turnsOnBoth: easeTime <= 0);
        return Value;
    }

    /// <param name="turnsOnBoth">Whether the end behind counts, too: a platform that speeds up may still stand on it.</param>
    void TurnAtEnds(Oscillation way, bool turnsOnBoth)
    {
        if (Value >= way.Max && (turnsOnBoth || m_direction > 0)) (Value, m_direction) = (way.Max, -1);
        else if (Value <= way.Min && (turnsOnBoth || m_direction < 0)) (Value, m_direction) = (way.Min, 1);
        else return;
        m_velocity = 0;
    }
}
