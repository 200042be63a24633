using System.Numerics;
using Core.Boosters;
using Engine.Drawing;
using Engine.UI;

namespace Core.Shop;

/// <summary>An icon with its amount on a bundle's card.</summary>
public sealed class ShopBundleBoosterItem : Component
{
    [Authored] Image m_icon = null!;
    [Authored] Text m_amount = null!;
    [Authored] SceneObject m_lock = null!;

    Vector3? m_iconBaseScale;
    int m_unlockLevel;

    public string AmountText => m_amount.Value;

    /// <summary>For a booster that the buyer can use only from a later level on. A tap tells which.</summary>
    /// <param name="booster">Null for anything else.</param>
    public void ShowLock(Booster? booster)
    {
        m_unlockLevel = booster != null ? booster.UnlockLevel : 0;
        m_lock.SetActive(PlayerLevel.Value < m_unlockLevel);
    }

    [Callable]
    public void OnLockTapped() => UIController.Instance!.TellUnlockLevel(m_unlockLevel);

    public void Bind(Sprite? icon, string amount, float iconScale)
    {
        m_iconBaseScale ??= m_icon.Owner.LocalScale;
        (m_icon.Sprite, m_icon.Enabled, m_icon.Owner.LocalScale) = (icon, icon != null, m_iconBaseScale.Value * iconScale);
        SetAmount(amount);
    }

    public void SetAmount(string amount) => m_amount.Value = amount;
}
