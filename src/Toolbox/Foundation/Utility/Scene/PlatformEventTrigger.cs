/*
 * Invokes one authored event, chosen by platform, on creation, on enabling or when called. With
 * both flags set, creation and enabling each fire it.
 */
namespace Foundation;

/// <summary>Runs authored calls only on certain platforms.</summary>
public sealed class PlatformEventTrigger : Component
{
    [Authored] bool m_fireOnAwake = true;
    [Authored] bool m_fireOnEnable;
    [Authored] AuthoredEvent? m_androidEvents;
    [Authored] AuthoredEvent? m_iOSEvents;
    [Authored] AuthoredEvent? m_editorEvents;

    public override void OnCreate()
    {
        if (m_fireOnAwake) Fire();
    }

    public override void OnEnable()
    {
        if (m_fireOnEnable) Fire();
    }

    [Callable]
    public void Fire()
    {
        // The editor is tested first, so there its event wins over those of the phones.
        if (ApplicationUtility.IsEditor) m_editorEvents?.Invoke();
        else if (ApplicationUtility.IsIOS) m_iOSEvents?.Invoke();
        else if (ApplicationUtility.IsAndroid) m_androidEvents?.Invoke();
    }
}
