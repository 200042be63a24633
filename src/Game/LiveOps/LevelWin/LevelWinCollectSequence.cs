using Core.UI;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>The coins of a win fly into their counter; then all events' buttons collect what it brought them.</summary>
public sealed class LevelWinCollectSequence : ArmedSequence
{
    /// <summary>The longest wait for the menu's bars: in seconds of play, and of real time.</summary>
    const float MenuBarsWaitSeconds = 5, MenuBarsDeadlineSeconds = 20;

    public static LevelWinCollectSequence Instance { get; } = new();

    public override string Name => "level_win_collect";

    static bool IsChromeStillArriving =>
        (UIController.Instance != null && UIController.Instance.IsMenuRevealInProgress)
        || AnimatedUIVisibility.AnyAnimatingIn(UIController.RevealedEdges);

    public static async Promise PlayNowAsync()
    {
        await Promise.WhenAll(FlyCoinsAsync(), WaitForChromeToSettleAsync());
        var collects = new List<Promise>(8);
        EventCollectButtons.CollectLevelWinPromises(collects);
        await Promise.WhenAll(collects);
    }

    public override bool WillExecuteBlockAction() => EventCollectButtons.AnyLevelWinCollectWillBlockInput();

    protected override Promise RunAsync() => PlayNowAsync();

    static async Promise FlyCoinsAsync()
    {
        if (RewardCoinCollector.Instance == null) return;
        try { await RewardCoinCollector.Instance.PlayIfPendingAsync(); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    static async Promise WaitForChromeToSettleAsync()
    {
        double deadline = Time.UnscaledNow + MenuBarsDeadlineSeconds;
        await Promise.WaitUntil(() => !IsChromeStillArriving || Time.UnscaledNow >= deadline, MenuBarsWaitSeconds);
    }
}
