namespace Core.LiveOps;

/// <summary>When the game is opened, the flows that ask for it are tried one after the other, without a cap.</summary>
public sealed partial class MainSequenceService
{
    int m_initialShowsRunId;

    public int InitialResultShows { get; private set; }

    public int InitialStartShows { get; private set; }

    public int InitialResultCount => Flows.Count(static flow => flow.AtLaunch == InitialShowStage.Result);

    public int InitialStartCount => Flows.Count(static flow => flow.AtLaunch == InitialShowStage.Start);

    public bool IsRunningInitialShows { get; private set; }

    /// <summary>Features that start when the game is opened may do so now.</summary>
    public bool IsLaunchPassActive { get; private set; }

    public void RunInitialShows() => RunInitialShowsAsync().Forget();

    static void LogLaunch(string message) => Log.Message($"[INITIALSTATE] {message}");

    async Promise RunInitialShowsAsync()
    {
        int run = ++m_initialShowsRunId;
        InitialResultShows = InitialStartShows = 0;
        IsRunningInitialShows = true;
        IsLaunchPassActive = IsInitialPhase;
        try
        {
            var order = Flows.Where(static flow => flow.AtLaunch != null)
                .OrderBy(static flow => (flow.AtLaunch, flow.GetPriority()));
            foreach (var flow in order.TakeWhile(_ => !HasRunEnded(run)))
            {
                string? refusal = await TryAtLaunchAsync(flow, run);
                LogLaunch(refusal == null ? $"{flow.Name} EXECUTED" : $"{flow.Name} NOT executed — {refusal}");
                if (refusal != null || run != m_initialShowsRunId) continue;
                if (flow.AtLaunch == InitialShowStage.Result) InitialResultShows++;
                else InitialStartShows++;
            }
        }
        finally
        {
            if (run == m_initialShowsRunId) IsRunningInitialShows = IsLaunchPassActive = false;
        }
    }

    bool HasRunEnded(int run) => !IsInitialPhase || run != m_initialShowsRunId;

    /// <summary>Offers the flow and waits until it has run or was dropped.</summary>
    /// <returns>Why it didn't run; null if it did.</returns>
    async Promise<string?> TryAtLaunchAsync(MenuFlow flow, int run)
    {
        var requests = new List<SequenceRequest>(2);
        Offer(flow, new OfferOptions(AllowInInitialPhase: true, Admitted: requests));
        if (requests.Count == 0) return DiagnoseNothingQueued(flow);
        ProcessQueue();
        while (!Any(RequestState.Executed))
        {
            if (!Any(RequestState.Running))
            {
                if (!Any(RequestState.Waiting))
                {
                    return Any(RequestState.Cleared)
                        ? "taken, but the queue was cleared before it ran (a level started)"
                        : "taken, but its CanExecuteSequence refused when the queue reached it";
                }

                if (HasRunEnded(run)) return "parked on its execution conditions when the run ended";
            }

            await Promise.Yield();
        }

        return null;

        bool Any(RequestState state)
        {
            foreach (var request in requests)
            {
                if (request.State == state) return true;
            }

            return false;
        }
    }

    string DiagnoseNothingQueued(MenuFlow flow) =>
        !flow.Children.Any() ? "nothing is grafted onto the asset yet"
        : flow.Children.Any(child => FindQueued(child) != null) ? "already in the queue from another offer"
        : "its CanExecuteSequence refused at the offer";
}
