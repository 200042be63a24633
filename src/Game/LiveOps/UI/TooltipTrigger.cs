using Core.Economy;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps;

/// <summary>Makes a button a preview of rewards: a tap opens its screen's <see cref="Tooltip"/>.</summary>
public sealed class TooltipTrigger : Component
{
    [Authored] Button m_button = null!;
    [Authored] Rect m_anchor = null!;

    Tooltip? m_tooltip;
    IReadOnlyList<Reward>? m_rewards;

    public Button Button => m_button;

    public override void OnCreate() => m_button.Clicked.Add(OnClicked);

    public void Bind(Tooltip? tooltip, IReadOnlyList<Reward>? rewards) => (m_tooltip, m_rewards) = (tooltip, rewards);

    void OnClicked()
    {
        if (Enabled && m_tooltip != null) m_tooltip.Show(m_anchor, m_rewards);
    }
}
