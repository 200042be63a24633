namespace Core.LiveOps;

/// <summary>When the game is opened, the flows that ask for it are tried one after the other.</summary>
sealed class LaunchShows(MainSequenceService queue)
{
    int m_runId;

    public int ResultShows { get; private set; }

    public int StartShows { get; private set; }

    public bool IsRunning { get; private set; }

    /// <summary>Features that start when the game is opened may do so now.</summary>
    public bool IsPassActive { get; private set; }

    public void BeginPass() => IsPassActive = queue.IsInitialPhase;

    public async Promise RunAsync()
    {
        int run = ++m_runId;
        ResultShows = StartShows = 0;
        IsRunning = true;
        BeginPass();
        try
        {
            var order = queue.Flows.Where(static flow => flow.AtLaunch != null)
                .OrderBy(static flow => (flow.AtLaunch, flow.GetPriority()));
            foreach (var flow in order.TakeWhile(_ => !HasEnded(run)))
            {
                string? refusal = await TryAsync(flow, run);
                Log.Message(
                    $"[INITIALSTATE] {flow.FullName} " + (refusal == null ? "EXECUTED" : $"NOT executed — {refusal}"));
                if (refusal != null || run != m_runId) continue;
                if (flow.AtLaunch == InitialShowStage.Result) ResultShows++;
                else StartShows++;
            }
        }
        finally
        {
            if (run == m_runId) IsRunning = IsPassActive = false;
        }
    }

    bool HasEnded(int run) => !queue.IsInitialPhase || run != m_runId;

    /// <summary>Offers the flow and waits until it has run or was dropped.</summary>
    /// <returns>Why it didn't run; null if it did.</returns>
    async Promise<string?> TryAsync(MenuFlow flow, int run)
    {
        var requests = queue.EnqueueAtLaunch(flow);
        if (requests.Count == 0) return DiagnoseNothingQueued(flow);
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

                if (HasEnded(run)) return "parked on its execution conditions when the run ended";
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
        : flow.Children.Any(queue.IsQueued) ? "already in the queue from another offer"
        : !flow.Children.All(queue.HasRoomFor) ? "enough has opened on this visit"
        : "its CanExecuteSequence refused at the offer";
}
