using DorvoBrumo.Backend.Version;
using Engine.Loop;
using Engine.UI;

namespace Core.UI;

/// <summary>Says why the game has to be updated. It can't be closed: what is left is the way to the store, and out of the game.</summary>
public sealed class ForcedUpdatePopup : Popup
{
    [Authored] LocalizedText m_message = null!;
    [Authored] SceneObject m_updateButton = null!;

    public void Show(ForcedUpdateReason reason)
    {
        m_message.SetEntry(
            "UI", reason == ForcedUpdateReason.NewerSave ? "forced_update.message_newer_save" : "forced_update.message");
        m_updateButton.SetActive(ForcedUpdateService.Instance.HasStore);
    }

    [Callable]
    public void OpenStore() => ForcedUpdateService.Instance.OpenStore();

    [Callable]
    public void Quit() => App.Quit();
}
