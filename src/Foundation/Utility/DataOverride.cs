using Engine.Objects;

namespace Foundation;

/// <summary>A value that content can set in place of what holds otherwise.</summary>
public sealed class DataOverride<T>
{
    [Authored] bool m_override;
    [Authored] T m_value = default!;

    public DataOverride()
    {
    }

    public DataOverride(T value) => (m_override, m_value) = (true, value);

    public bool IsOverridden => m_override;

    public T Value => m_override ? m_value : throw new InvalidOperationException("Value not overridden");
}
