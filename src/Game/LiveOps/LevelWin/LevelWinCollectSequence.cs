using Core.UI;
using Engine.Loop;
using Engine.UI.Events;

namespace Core.LiveOps;

/// <summary>The coins of a win fly into their counter; then all events' buttons collect what it brought them.</summary>
public sealed class LevelWinCollectSequence : ArmedSequence
{
    /// <summary>The longest wait for the menu's bars: in seconds of play, and of real time.</summary>
    const float MenuBarsWaitSeconds = 5, MenuBarsDeadlineSeconds = 20;

    /// <summary>The player looks on while it plays.</summary>
    static bool s_isAwaited;

    public static LevelWinCollectSequence Instance { get; } = new();

    public override string Name => "level_win_collect";

    static bool IsChromeStillArriving =>
        (UIController.Instance != null && UIController.Instance.IsMenuRevealInProgress)
        || AnimatedUIVisibility.AnyAnimatingIn(UIController.RevealedEdges);

    public static async Promise PlayNowAsync()
    {
        s_isAwaited = true;
        try
        {
            await Promise.WhenAll(FlyCoinsAsync(), WaitForChromeToSettleAsync());
            var collects = new List<Promise>(8);
            EventCollectButtons.CollectLevelWinPromises(collects);
            await Promise.WhenAll(collects);
        }
        finally { s_isAwaited = false; }
    }

    /// <summary>For a player who wants to go on: coins in the air land at once, and whatever else still flies isn't awaited.</summary>
    public static void Hurry()
    {
        s_isAwaited = false;
        if (RewardCoinCollector.Instance != null) RewardCoinCollector.Instance.LandNow();
    }

    /// <summary>Ends with the motion, or before it when the player wants to go on. The motion then ends by itself.</summary>
    public static async Promise WatchAsync(Promise motion) =>
        await Promise.Race(motion, Promise.WaitUntil(static () => !s_isAwaited));

    public override bool WillExecuteBlockAction() => EventCollectButtons.AnyLevelWinCollectWillBlockInput();

    protected override Promise RunAsync()
    {
        var play = PlayNowAsync();
        HurryAtTapAsync().Forget();
        return play;
    }

    static async Promise HurryAtTapAsync()
    {
        for (; s_isAwaited; await Promise.Yield())
        {
            if (UIInputBlocker.Instance.IsBlocked && EventSystem.IsTapped) Hurry();
        }
    }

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
