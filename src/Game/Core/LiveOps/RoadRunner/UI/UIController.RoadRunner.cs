using Core.LiveOps;
using Core.LiveOps.RoadRunner;
using Core.UI;

namespace Core;

/// <summary>The screens of the streak ladder.</summary>
public sealed partial class UIController
{
    public FeatureScreen RoadRunnerUI => field ??= new("features/road-runner/Screen")
    {
        Opening = static cause => RoadRunnerEventController.Instance.NotifyScreenOpened(cause),
        ClosesAlso = [RoadRunnerInfoUI],
    };

    public FeatureScreen RoadRunnerInfoUI { get; } = new("features/road-runner/Info", ScreenLayer.Popups);

    public FeatureScreen RoadRunnerStartPopup { get; } = new("features/road-runner/StartPopup", ScreenLayer.Popups);

    public ResultsSlot RoadRunnerResults { get; } = new("features/road-runner/Results", RoadRunnerEventController.Key)
    {
        ResultsOpened = static _ => RoadRunnerEventController.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => RoadRunnerEventController.Instance.NotifyResultsClosed(),
        SettlesWithoutPopup = true,
    };
}
