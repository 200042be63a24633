using Engine.Loop;

namespace Core.UI;

/// <summary>Blocks the game when only the next start can finish a switch of accounts. Its one button quits.</summary>
public sealed class RestartPopup : Popup
{
    public static RestartPopup? Instance => UIController.FindSlot(static hub => hub.RestartUI)?.Get<RestartPopup>();

    public void Show() => Open();

    [Callable]
    void Restart()
    {
        Close();
        App.Quit();
    }
}
