namespace Core.UI;

/// <summary>The form in which a player writes to support.</summary>
public sealed class SupportTicketPopup : Popup
{
    public void Show() => Open();
}
