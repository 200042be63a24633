using Engine.UI;

namespace Core.UI;

/// <summary>Fades something big in the menu away while a popup is open, below whose edge it would look like a second popup.</summary>
public sealed class FadeBehindPopups : Component
{
    CanvasGroup m_group = null!;

    public override void OnCreate() => m_group = Owner.GetOrAdd<CanvasGroup>();

    public override void OnLateUpdate()
    {
        float alpha = 1 - Scrim.Share;
        if (m_group.Alpha != alpha) m_group.Alpha = alpha;
    }
}
