using Core.Analytics;
using Core.LiveOps;
using Core.LiveOps.TowerTrap;

namespace Core;

/// <summary>The screens of Crumbly Castle.</summary>
public sealed partial class UIController
{
    public FeatureScreen TowerTrapUI => field ??= new("features/tower-trap/Screen")
    {
        Opening = static cause => TowerTrapEventController.Instance.NotifyScreenOpened(cause),
        ClosesAlso = [TowerTrapInfoUI],
    };

    public FeatureScreen TowerTrapStartPopupUI { get; } = new("features/tower-trap/StartPopup")
    {
        Opening = static cause => TowerTrapEventController.Instance.NotifyStartPopupOpened(cause),
    };

    public FeatureScreen TowerTrapStartAnimationUI { get; } = new("features/tower-trap/StartAnimation");
    public FeatureScreen TowerTrapInfoUI { get; } = new("features/tower-trap/Info");

    public ResultsSlot TowerTrapResults { get; } = new("features/tower-trap/Results")
    {
        ResultsOpened = static _ => TowerTrapEventController.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => TowerTrapEventController.Instance.NotifyResultsClosed(),
        SettlesWithoutPopup = true,
    };

    public void ShowTowerTrapUI(TowerTrapScreen.OpenMode mode, OpenCause cause)
    {
        var screen = TowerTrapUI.Get<TowerTrapScreen>();
        if (screen != null) screen.Mode = mode;
        TowerTrapUI.Show(true, mode == TowerTrapScreen.OpenMode.Sequence ? OpenCause.Auto : cause);
    }
}
