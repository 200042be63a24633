using DorvoBrumo.IAP;
using Engine.UI;

namespace Core.Shop;

/// <summary>Shows a product's price in a label, and follows the store, which may answer late.</summary>
public sealed class StorePrice : Component
{
    [Authored] Text m_label = null!;
    [Authored] string? m_productId;

    float? m_fallbackUsd;

    /// <summary>The price may have changed; recompute any struck-through price.</summary>
    public event Action? Changed;

    public string Text { get; private set; } = "";

    /// <summary>In the currency of <see cref="Text"/>.</summary>
    public decimal Amount { get; private set; }

    public override void OnEnable()
    {
        Refresh();
        IAPService.Instance.Initialized += Refresh;
        IAPService.Instance.ProductsChanged += Refresh;
    }

    public override void OnDisable()
    {
        IAPService.Instance.Initialized -= Refresh;
        IAPService.Instance.ProductsChanged -= Refresh;
    }

    /// <inheritdoc cref="PriceText.Of" path="/param"/>
    public void Show(string? productId, float? fallbackUsd = null)
    {
        (m_productId, m_fallbackUsd) = (productId, fallbackUsd);
        Refresh();
    }

    void Refresh()
    {
        if (string.IsNullOrEmpty(m_productId)) return;
        (Text, Amount) = PriceText.Of(m_productId, m_fallbackUsd);
        m_label.Value = Text;
        Listeners.Notify(Changed);
    }
}
