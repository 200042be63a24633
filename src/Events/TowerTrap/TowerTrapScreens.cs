using Core.Analytics;
using Core.LiveOps;
using Core.LiveOps.TowerTrap;

namespace Core;

/// <summary>The screens of Crumbly Castle.</summary>
public static class TowerTrapScreens
{
    extension(UIController hub)
    {
        public FeatureScreen TowerTrapUI => hub.Slot(static hub => new FeatureScreen("features/tower-trap/Screen")
        {
            Opening = static cause => TowerTrapEventController.Instance.NotifyScreenOpened(cause),
            ClosesAlso = [hub.TowerTrapInfoUI],
        });

        public FeatureScreen TowerTrapStartPopupUI => hub.Slot(static _ => new FeatureScreen("features/tower-trap/StartPopup")
        {
            Opening = static cause => TowerTrapEventController.Instance.NotifyStartPopupOpened(cause),
        });

        public FeatureScreen TowerTrapStartAnimationUI => hub.Slot(
            static _ => new FeatureScreen("features/tower-trap/StartAnimation"));
        public FeatureScreen TowerTrapInfoUI => hub.Slot(static _ => new FeatureScreen("features/tower-trap/Info"));

        public ResultsSlot TowerTrapResults => hub.Slot(static _ => new ResultsSlot("features/tower-trap/Results")
        {
            ResultsOpened = static _ => TowerTrapEventController.Instance.NotifyResultsOpened(),
            ResultsClosed = static () => TowerTrapEventController.Instance.NotifyResultsClosed(),
            SettlesWithoutPopup = true,
        });

        public void ShowTowerTrapUI(TowerTrapScreen.OpenMode mode, OpenCause cause)
        {
            var screen = hub.TowerTrapUI.Get<TowerTrapScreen>();
            if (screen != null) screen.Mode = mode;
            hub.TowerTrapUI.Show(true, mode == TowerTrapScreen.OpenMode.Sequence ? OpenCause.Auto : cause);
        }
    }
}
