namespace Core.Gameplay;

/// <summary>From where the shop was opened.</summary>
public enum ShopOpenSource
{
    MainMenu = 0,
    AddLivesPopup = 1,
    AddMovesPopup = 2,
    PurchaseBoosterPopup = 3,
}
