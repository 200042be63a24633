/*
 * Declares the screen, info popup, results and banner of the daily tasks, and tells
 * DailyTaskService when the first two open.
 */
using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.UI;

namespace Core;

/// <summary>The screens of the daily tasks.</summary>
public sealed partial class UIController
{
    /// <summary>
    /// Created on first use, because it refers to DailyTaskTutoPopup and a property initializer
    /// can't read another instance member.
    /// </summary>
    public FeatureScreen DailyTaskUI => field ??= new("features/daily-task/Screen")
    {
        Opening = static cause => DailyTaskService.Instance.NotifyScreenOpened(cause),
        ClosesAlso = [DailyTaskTutoPopup],
    };

    public FeatureScreen DailyTaskTutoPopup { get; } = new("features/daily-task/Info", ScreenLayer.Popups)
    {
        Opening = static _ => DailyTaskService.Instance.NotifyTutorialOpened(),
        Blocks = false,
        ClosesWithAll = true,
    };

    public ResultsSlot DailyTaskResults { get; } = new("features/daily-task/Results", DailyTaskService.Key);

    public ScreenSlot DailyTaskNotificationUI { get; } =
        new("features/daily-task/Banner", ScreenLayer.Overlays) { Blocks = false };
}
