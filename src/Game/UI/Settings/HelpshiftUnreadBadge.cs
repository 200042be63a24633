using DorvoBrumo.Support;

namespace Core.UI;

/// <summary>Shows a dot while support has written something that the player hasn't read.</summary>
public sealed class HelpshiftUnreadBadge : Component
{
    [Authored] SceneObject m_badge = null!;

    public override void OnEnable()
    {
        if (HelpshiftService.HasInstance) HelpshiftService.Instance.UnreadMessageCountChanged += Show;
        Show(HelpshiftService.HasInstance ? HelpshiftService.Instance.UnreadMessageCount : 0);
    }

    public override void OnDisable()
    {
        if (HelpshiftService.HasInstance) HelpshiftService.Instance.UnreadMessageCountChanged -= Show;
    }

    void Show(int unread) => m_badge.SetActive(unread > 0);
}
