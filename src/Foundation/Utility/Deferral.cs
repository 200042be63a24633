namespace Foundation;

/// <summary>Runs an action when disposed, once however often it is disposed.</summary>
public sealed class Deferral(Action end) : IDisposable
{
    Action? m_end = end;

    public void Dispose()
    {
        m_end?.Invoke();
        m_end = null;
    }
}
