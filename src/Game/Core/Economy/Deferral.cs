namespace Core.Economy;

/// <summary>Something that waits until this is disposed, once however often that happens.</summary>
sealed class Deferral(Action end) : IDisposable
{
    Action? m_end = end;

    public void Dispose()
    {
        m_end?.Invoke();
        m_end = null;
    }
}
