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

    /// <summary>In a wide window a shelf is as long as its cards, so it has to know when they change.</summary>
    public void Arrange()
    {
        float width = Rect.Of(Owner)!.Width;
        bool isWide = width >= m_wideFrom;
        (m_bundles.Columns, m_coins.Columns) = isWide ? (ColumnsOf(m_bundles, 1, 3), ColumnsOf(m_coins, 3, 6)) : (1, 3);
        m_shelves.LocalScale = new Vector3(isWide ? MathF.Min(m_wideScale, width / m_wideWidth) : 1);
    }

    static int ColumnsOf(GridLayout shelf, int least, int most)
    {
        int cards = 0;
        foreach (var card in shelf.Owner.Children)
            if (card.ActiveSelf) cards++;
        return Math.Clamp(cards, least, most);
    }
}
