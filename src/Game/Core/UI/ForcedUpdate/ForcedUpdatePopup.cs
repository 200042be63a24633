using DorvoBrumo.Backend.Version;
using Engine.UI;

namespace Core.UI;

/// <summary>Says why the game has to be updated. It can't be closed; its one button leads to the store.</summary>
public sealed class ForcedUpdatePopup : Popup
{
    [Authored] LocalizedText m_message = null!;

    public void Show(ForcedUpdateReason reason) => m_message.SetEntry(
        "UI", reason == ForcedUpdateReason.NewerSave ? "forced_update.message_newer_save" : "forced_update.message");

    [Callable]
    public void OpenStore() => ForcedUpdateService.Instance.OpenStore();
}
