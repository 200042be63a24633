namespace Core.LiveOps.Traps;

/// <summary>An event of wins in a row against a thinning lobby, as the shared views see it.</summary>
public interface ITrapEvent : ILiveOpsFeature
{
    bool IsJoined { get; }

    /// <summary>The run is lost, and hasn't been settled yet.</summary>
    bool IsEliminated { get; }

    /// <summary>No run of another trap starts meanwhile.</summary>
    bool HoldsOtherTraps { get; }

    int CurrentProgress { get; }

    int RequiredWins { get; }

    int LobbySize { get; }

    /// <summary>The progress before the wins that the menu button hasn't shown yet.</summary>
    int? PendingCollectProgress { get; }

    bool ConsumePendingCollectProgress(out int fromProgress);

    int GetRemainingPlayers(int progress);

    void NotifyMatchmakingOpened();

    void NotifyMatchmakingClosed(bool animationFinished);
}
