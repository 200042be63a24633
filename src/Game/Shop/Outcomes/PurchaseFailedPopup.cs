using Core.UI;

namespace Core.Shop;

/// <summary>Says that a purchase didn't go through. Both its buttons close it.</summary>
public sealed class PurchaseFailedPopup : Popup;
