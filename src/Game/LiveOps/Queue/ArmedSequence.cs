namespace Core.LiveOps;

/// <summary>A flow that runs once for each time it is armed; offered at any other time, it has nothing to show.</summary>
public abstract class ArmedSequence : BlockSequence
{
    bool m_armed;

    public void Arm() => m_armed = true;

    public void Disarm() => m_armed = false;

    public sealed override bool CanExecuteSequence() => m_armed;

    public sealed override Promise ExecuteSequenceAsync()
    {
        m_armed = false;
        return RunAsync();
    }

    protected abstract Promise RunAsync();
}
