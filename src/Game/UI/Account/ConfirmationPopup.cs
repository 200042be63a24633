namespace Core.UI;

/// <summary>A confirmation about the account. Closing it in any way other than by confirming counts as no.</summary>
public abstract class ConfirmationPopup : Popup<bool>
{
    protected override bool HarmlessAnswer => false;

    /// <summary>A question that is still open is declined first.</summary>
    protected Promise<bool> AskAnewAsync()
    {
        CloseAtOnce();
        return AskAsync();
    }

    [Callable]
    void Accept() => Answer(true);
}
