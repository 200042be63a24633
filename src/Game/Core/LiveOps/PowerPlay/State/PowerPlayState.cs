namespace Core.LiveOps.PowerPlay;

/// <summary>All that is saved of the race. Times are Unix milliseconds, and 0 is none.</summary>
public sealed class PowerPlayState
{
    // The window: one local calendar day.
    public string? WindowId { get; set; }
    public int WindowDateKey { get; set; }
    public long WindowStartMs { get; set; }
    public long WindowEndMs { get; set; }
    public int WonSessionCount { get; set; }
    public bool WindowFinished { get; set; }
    public bool AnalyticsStartSent { get; set; }
    public bool CompletedSent { get; set; }

    // The running session.
    public bool SessionActive { get; set; }
    public long SessionStartMs { get; set; }
    public bool JoinedWindow { get; set; }
    public long SessionEndMs { get; set; }
    public int SessionScore { get; set; }
    public long SessionLastScoreMs { get; set; }
    public List<PowerPlayBotState> Bots { get; set; } = [];
    public PowerPlayRaceContent? Race { get; set; }
    public string? RunId { get; set; }
    public int SessionTierIndex { get; set; } = -1;
    public int SessionCount { get; set; }
    public string? JoinBonusGrantId { get; set; }

    // The final board of the last session.
    public List<PowerPlayBoardEntry> ResolveBoard { get; set; } = [];
    public int ResolveRank { get; set; }
    public int ResolveScore { get; set; }

    // The prize of the last won session.
    public bool HasPendingSuccessResult { get; set; }
    public int PendingResultRank { get; set; }
    public int PendingResultScore { get; set; }
    public int PendingResultWonSessionCount { get; set; }
    public bool PendingResultFinishedWindow { get; set; }
    public bool PendingResultTruncatedByWindow { get; set; }
    public string? PendingResultWindowId { get; set; }
    public long PendingResultSessionEndMs { get; set; }
    public bool PendingResultRewardClaimed { get; set; }
    public string? PendingResultRunId { get; set; }
    public string? PendingResultGrantId { get; set; }

    // A settled session that the player hasn't dismissed yet, and the pause after it.
    public bool NeedsResolve { get; set; }
    public bool ResolveWasSuccess { get; set; }
    public bool ResolveFinishedWindow { get; set; }
    public bool ResolvePresented { get; set; }
    public long CooldownEndMs { get; set; }
    public bool CooldownWasSuccess { get; set; }

    // The invitation: each window has a new serial.
    public long StartPopupSerial { get; set; }
    public long StartPopupShownSerial { get; set; }
    public long StartPopupSuppressionEndMs { get; set; }

    public bool HasWindow => !string.IsNullOrEmpty(WindowId);

    /// <summary>Prepares a new window. A result that still waits for the player stays.</summary>
    public void Reset()
    {
        ClearSession();
        WindowFinished = JoinedWindow = AnalyticsStartSent = CompletedSent = CooldownWasSuccess = false;
        (WonSessionCount, SessionCount, CooldownEndMs, JoinBonusGrantId) = (0, 0, 0, null);
    }

    public void ClearSession()
    {
        SessionStartMs = SessionEndMs = SessionLastScoreMs = 0;
        (SessionActive, SessionScore, RunId, SessionTierIndex) = (false, 0, null, -1);
        Bots.Clear();
    }
}
