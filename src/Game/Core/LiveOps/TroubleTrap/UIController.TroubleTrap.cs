using Core.Analytics;
using Core.LiveOps;
using Core.LiveOps.TroubleTrap;

namespace Core;

/// <summary>The screens of Crab Crossing.</summary>
public sealed partial class UIController
{
    public FeatureScreen TroubleTrapUI => field ??= new("features/trouble-trap/Screen")
    {
        Opening = static cause => TroubleTrapEventController.Instance.NotifyScreenOpened(cause),
        ClosesAlso = [TroubleTrapInfoUI],
    };

    public FeatureScreen TroubleTrapStartPopup { get; } = new("features/trouble-trap/StartPopup")
    {
        Opening = static cause => TroubleTrapEventController.Instance.NotifyStartPopupOpened(cause),
    };

    public FeatureScreen TroubleTrapStartAnimationPopup { get; } = new("features/trouble-trap/StartAnimation");
    public FeatureScreen TroubleTrapInfoUI { get; } = new("features/trouble-trap/Info");

    public ResultsSlot TroubleTrapResults { get; } = new("features/trouble-trap/Results", TroubleTrapEventController.Key)
    {
        ResultsOpened = static _ => TroubleTrapEventController.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => TroubleTrapEventController.Instance.NotifyResultsClosed(),
        SettlesWithoutPopup = true,
    };

    public void ShowTroubleTrapUI(TroubleTrapScreen.OpenMode mode, OpenCause cause)
    {
        var screen = TroubleTrapUI.Get<TroubleTrapScreen>();
        if (screen != null) screen.SetOpenMode(mode);
        TroubleTrapUI.Show(true, mode == TroubleTrapScreen.OpenMode.Sequence ? OpenCause.Auto : cause);
    }
}
