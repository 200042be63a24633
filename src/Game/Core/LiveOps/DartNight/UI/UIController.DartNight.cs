using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.UI;

namespace Core;

/// <summary>The screens of the darts.</summary>
public sealed partial class UIController
{
    public FeatureScreen DartNightUI => field ??= new("features/dart-night/Screen")
    {
        Opening = static cause => DartNightService.Instance.NotifyScreenOpened(cause),
        ClosesAlso = [DartNightStartPopup, DartNightInfoUI],
    };

    public FeatureScreen DartNightStartPopup { get; } = new("features/dart-night/Start", ScreenLayer.Popups)
    {
        Opening = static cause => DartNightService.Instance.NotifyStartPopupOpened(cause),
    };

    public FeatureScreen DartNightInfoUI { get; } = new("features/dart-night/Info", ScreenLayer.Popups);

    public ResultsSlot DartNightResults { get; } = new("features/dart-night/Results", DartNightService.Key)
    {
        ResultsOpened = static kind => DartNightService.Instance.NotifyResultsOpened(kind),
        ResultsClosed = static () => DartNightService.Instance.NotifyResultsClosed(),
    };
}
