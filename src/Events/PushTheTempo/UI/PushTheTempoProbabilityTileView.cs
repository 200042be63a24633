using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.PushTheTempo;

/// <summary>One prize with its odds, or with a tick when none of its kind is left.</summary>
public sealed class PushTheTempoProbabilityTileView : Component
{
    [Authored] Image m_cabin = null!;
    [Authored] UIRewardItem m_rewardItem = null!;
    [Authored] Text m_probabilityText = null!;
    [Authored] SceneObject m_wonOverlay = null!;

    public GameResourceType Type { get; private set; }

    public long Amount { get; private set; }

    public bool IsClaimed { get; private set; }

    public void Bind(GameResourceType type, long amount, string percentText, bool claimed, Sprite cabin)
    {
        m_cabin.Sprite = cabin;
        (Type, Amount, IsClaimed) = (type, amount, claimed);
        m_rewardItem.SetData(type, amount);
        m_probabilityText.Value = NumberFormat.Percent(percentText);
        m_probabilityText.Owner.SetActive(!claimed);
        m_wonOverlay.SetActive(claimed);
    }
}
