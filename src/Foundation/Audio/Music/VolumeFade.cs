using Engine.Maths;

namespace Foundation.Audio;

/// <summary>A volume that can fade towards a target.</summary>
sealed class VolumeFade
{
    float m_target = 1;
    float m_speed;

    public float Value { get; private set; } = 1;

    public void Set(float volume) => Value = m_target = volume;

    /// <summary>In a straight line, over that many seconds.</summary>
    public void MoveTo(float volume, float seconds)
    {
        m_target = volume;
        m_speed = seconds > 0 ? MathF.Abs(volume - Value) / seconds : float.PositiveInfinity;
    }

    public void Stop() => m_target = Value;

    /// <returns>Whether the volume has changed.</returns>
    public bool Advance(float seconds)
    {
        if (Value == m_target) return false;
        Value = Mathx.MoveTowards(Value, m_target, m_speed * seconds);
        return true;
    }
}
