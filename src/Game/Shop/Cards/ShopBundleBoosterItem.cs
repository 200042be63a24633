using System.Numerics;
using Core.Boosters;
using Core.Shop.Data;
using Engine.Drawing;
using Engine.UI;

namespace Core.Shop;

/// <summary>An icon with its amount on a bundle's card.</summary>
public sealed class ShopBundleBoosterItem : Component
{
    [Authored] Image m_icon = null!;
    [Authored] Text m_amount = null!;
    [Authored] BoosterLock m_lock = null!;

    Vector3? m_iconBaseScale;

    public string AmountText => m_amount.Value;

    public void ShowLockFor(GameResourceType type) => m_lock.ShowFor(type);

    public void Bind(Sprite? icon, string amount, float iconScale)
    {
        m_iconBaseScale ??= m_icon.Owner.LocalScale;
        (m_icon.Sprite, m_icon.Enabled, m_icon.Owner.LocalScale) = (icon, icon != null, m_iconBaseScale.Value * iconScale);
        SetAmount(amount);
    }

    public void SetAmount(string amount) => m_amount.Value = amount;
}
