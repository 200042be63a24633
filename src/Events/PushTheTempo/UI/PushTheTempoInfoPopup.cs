using Core.UI;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The rules of the wheel.</summary>
public sealed class PushTheTempoInfoPopup : Popup
{
    public event Action? Closed;

    protected override void OnClosed() => Listeners.Notify(Closed);
}
