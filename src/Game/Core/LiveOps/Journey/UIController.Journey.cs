using Core.LiveOps;
using Core.LiveOps.Journey;
using Core.UI;

namespace Core;

/// <summary>The screens of the journey.</summary>
public sealed partial class UIController
{
    public FeatureScreen JourneyUI => field ??= new("features/journey/Screen")
    {
        Opening = cause => JourneyService.Instance.NotifyScreenOpened(cause),
        CanClose = () => !JourneyUI.Get<JourneyScreen>()!.IsAutoClaiming,
    };

    public ScreenSlot JourneyMetaUnlockedUI { get; } = new("features/journey/Unlocked", ScreenLayer.Results);

    public bool IsJourneyMetaUnlockedShown => JourneyMetaUnlockedUI.IsShown;

    public void ShowJourneyMetaUnlockedUI(string metaId)
    {
        var screen = JourneyMetaUnlockedUI.Get<JourneyMetaUnlockedScreen>();
        if (screen == null) return;
        JourneyService.Instance.NotifyResultsOpened(metaId);
        screen.Show(metaId, JourneyService.Instance.NotifyResultsClosed);
    }
}
