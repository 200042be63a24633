using System.Numerics;
using Engine.UI;
using Engine.UI.Layout;

namespace Core.Shop;

/// <summary>Sets the cards side by side in a wide window, so that bundles and coins are seen at once.</summary>
public sealed class ShopShelves : Component, IRectChanged
{
    [Authored] GridLayout m_bundles = null!, m_coins = null!;
    [Authored] SceneObject m_shelves = null!;

    /// <summary>From this width on the window counts as wide.</summary>
    [Authored] float m_wideFrom = 2200;

    /// <summary>What the cards need side by side. They shrink in a narrower window.</summary>
    [Authored] float m_wideWidth = 3200;

    [Authored] float m_wideScale = 0.9f;

    public override void OnEnable() => Arrange();

    public void OnRectChanged() => Arrange();

    void Arrange()
    {
        float width = Rect.Of(Owner)!.Width;
        bool isWide = width >= m_wideFrom;
        (m_bundles.Columns, m_coins.Columns) = isWide ? (3, 6) : (1, 3);
        m_shelves.LocalScale = new Vector3(isWide ? MathF.Min(m_wideScale, width / m_wideWidth) : 1);
    }
}
