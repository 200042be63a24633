using Core.UI;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>Queues a flow on demand, by its class. Priority and conditions are those of the file that runs it.</summary>
public static class MenuFlows
{
    /// <summary>The longest wait for something that is due and doesn't open.</summary>
    const float LongestWaitSeconds = 5;

    /// <summary>Something that was won, or has ended, waits to be shown.</summary>
    public static bool HasResult => Results.Any(static flow => flow.Attached?.CanExecuteSequence() == true);

    static IEnumerable<MenuFlow> Results =>
        MainSequenceService.Instance.Flows.Where(static flow => flow.AtLaunch == InitialShowStage.Result);

    /// <summary>Null without the queue.</summary>
    public static T? Find<T>() where T : BlockSequence =>
        HostOf<T>() is var host && host != null ? host.Children.OfType<T>().First() : null;

    public static bool CanRun<T>() where T : BlockSequence => Find<T>()?.CanExecuteSequence() == true;

    /// <param name="isForced">It runs ahead of the order of priorities.</param>
    /// <param name="allowInInitialPhase">Also before the session's first level, as whatever the player asks for should.</param>
    public static void Enqueue<T>(bool isForced = false, bool allowInInitialPhase = true) where T : BlockSequence
    {
        // Checked first, since a claim without a runnable flow would be logged as an error.
        if (CanRun<T>())
            MainSequenceService.Instance.Enqueue(HostOf<T>(), bypassCanExecute: false, allowInInitialPhase, isForced);
    }

    /// <inheritdoc cref="MainSequenceService.EnqueueByItself"/>
    public static void EnqueueByItself<T>() where T : BlockSequence => MainSequenceService.Instance.EnqueueByItself(HostOf<T>());

    public static void EnqueueResults()
    {
        // The first one may start at once.
        foreach (var flow in Results.OrderBy(static flow => flow.GetPriority()))
            MainSequenceService.Instance.Enqueue(flow, allowInInitialPhase: true);
    }

    /// <summary>Waits until whatever is due has been shown. Nothing else can be touched meanwhile.</summary>
    public static async Promise WaitAsync()
    {
        var queue = MainSequenceService.Instance;
        using var blocked = UIInputBlocker.Instance.Block();
        double idleSince = Time.UnscaledNow;
        while ((queue.IsExecuting || queue.HasDueFlow) && Time.UnscaledNow < idleSince + LongestWaitSeconds)
        {
            await Promise.YieldBeforeLateUpdate();
            if (queue.IsExecuting) idleSince = Time.UnscaledNow;
        }
    }

    static MenuFlow? HostOf<T>() => MainSequenceService.Instance.Flows.Find(static flow => flow.Children.OfType<T>().Any());
}
