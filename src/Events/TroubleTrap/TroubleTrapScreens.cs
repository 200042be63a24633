using Core.Analytics;
using Core.LiveOps;
using Core.LiveOps.TroubleTrap;

namespace Core;

/// <summary>The screens of Crab Crossing.</summary>
public static class TroubleTrapScreens
{
    extension(UIController hub)
    {
        public FeatureScreen TroubleTrapUI => hub.Slot(static hub => new FeatureScreen("features/trouble-trap/Screen")
        {
            Opening = static cause => TroubleTrapEventController.Instance.NotifyScreenOpened(cause),
            ClosesAlso = [hub.TroubleTrapInfoUI],
        });

        public FeatureScreen TroubleTrapStartPopup => hub.Slot(static _ => new FeatureScreen("features/trouble-trap/StartPopup")
        {
            Opening = static cause => TroubleTrapEventController.Instance.NotifyStartPopupOpened(cause),
        });

        public FeatureScreen TroubleTrapStartAnimationPopup => hub.Slot(
            static _ => new FeatureScreen("features/trouble-trap/StartAnimation"));
        public FeatureScreen TroubleTrapInfoUI => hub.Slot(static _ => new FeatureScreen("features/trouble-trap/Info"));

        public ResultsSlot TroubleTrapResults => hub.Slot(
            static _ => new ResultsSlot("features/trouble-trap/Results", TroubleTrapEventController.Key)
            {
                ResultsOpened = static _ => TroubleTrapEventController.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => TroubleTrapEventController.Instance.NotifyResultsClosed(),
                SettlesWithoutPopup = true,
            });

        public void ShowTroubleTrapUI(TroubleTrapScreen.OpenMode mode, OpenCause cause)
        {
            var screen = hub.TroubleTrapUI.Get<TroubleTrapScreen>();
            if (screen != null) screen.SetOpenMode(mode);
            hub.TroubleTrapUI.Show(true, mode == TroubleTrapScreen.OpenMode.Sequence ? OpenCause.Auto : cause);
        }
    }
}
