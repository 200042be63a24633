namespace Core.LiveOps;

/// <summary>Queues a flow on demand, by its class. Priority and conditions are those of the file that runs it.</summary>
public static class MenuFlows
{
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

    /// <summary>
    /// After a round's results, invites to the next round, which takes its turn among the other invitations. Players who have opened
    /// those results by hand know where the button is.
    /// </summary>
    /// <param name="queueKey">The feature's name in <see cref="LiveOpsSessionPhase"/>.</param>
    public static void InviteToNext<T>(string queueKey) where T : BlockSequence
    {
        if (!LiveOpsSessionPhase.TakePlayerResolve(queueKey)) EnqueueByItself<T>();
    }

    static MenuFlow? HostOf<T>() => MainSequenceService.Instance.Flows.Find(static flow => flow.Children.OfType<T>().Any());
}
