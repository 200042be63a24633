using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.TowerTrap;

/// <summary>A stage of the day in the start popup: passed, current or locked.</summary>
public sealed class TowerTrapStageCard : Component
{
    [Authored] Button m_button = null!;
    [Authored] SceneObject m_activeInner = null!, m_overlay = null!, m_tick = null!;
    [Authored] Text m_potText = null!;
    Tooltip? m_tooltip;

    int m_pot;

    public override void OnCreate() => m_button.Clicked.Add(ShowPot);

    /// <param name="ahead">How many stages it lies above the player's.</param>
    public void Apply(int ahead, int pot, Tooltip tooltip)
    {
        (m_pot, m_tooltip, m_button.Interactable, m_potText.Value) = (pot, tooltip, ahead >= 0, NumberFormat.Grouped(pot));
        m_activeInner.SetActive(ahead == 0);
        m_overlay.SetActive(ahead > 0);
        m_tick.SetActive(ahead < 0);
    }

    void ShowPot() => m_tooltip!.Show(Get<Rect>()!, [new Reward(GameResourceType.Coin, m_pot)]);
}
