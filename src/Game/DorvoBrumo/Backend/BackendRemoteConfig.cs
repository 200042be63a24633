namespace DorvoBrumo.Backend;

/// <summary>The settings that the server sends.</summary>
public sealed class BackendRemoteConfig
{
    bool m_isReady;
    Action? m_ready;

    /// <summary>Raised once, or at once for those who come later.</summary>
    public event Action Ready
    {
        add
        {
            if (m_isReady) value();
            else m_ready += value;
        }
        remove => m_ready -= value;
    }

    /// <summary>Raised whenever settings from the server have taken effect.</summary>
    public event Action? Applied;

    /// <summary>Of the settings in effect; empty if none ever came.</summary>
    public string Version { get; private set; } = "";

    public void Apply(string version)
    {
        Version = version;
        Applied?.Invoke();
        if (m_isReady) return;
        m_isReady = true;
        m_ready?.Invoke();
        m_ready = null;
    }
}
