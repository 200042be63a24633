namespace Core.LiveOps;

/// <summary>Offers stand in the menu's right column, events in its left.</summary>
public enum LiveOpsButtonKind
{
    Offer = 0,
    Event = 1,
}
