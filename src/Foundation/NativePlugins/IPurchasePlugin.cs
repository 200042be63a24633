namespace Foundation;

/// <summary>A phone's native purchase interface. It reports nothing back.</summary>
public interface IPurchasePlugin
{
    void Initialize();

    void PurchaseConsumable();

    void PurchaseNonConsumable();

    void PurchaseSubscription();
}
