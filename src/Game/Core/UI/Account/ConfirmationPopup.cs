namespace Core.UI;

/// <summary>A question about the account. Whatever takes it away without the player's yes counts as no.</summary>
public abstract class ConfirmationPopup : Popup<bool>
{
    protected override bool HarmlessAnswer => false;

    /// <summary>A question that is still open is declined first.</summary>
    protected Promise<bool> AskAnewAsync()
    {
        Hide();
        return AskAsync();
    }

    [Callable]
    void Accept() => Answer(true);
}
