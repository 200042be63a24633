namespace Core.LiveOps;

/// <summary>The service of an event or offer, as the shared buttons, screens, flows and option rows see it.</summary>
public interface ILiveOpsFeature : ILiveOpsButtonPriority
{
    event Action? Changed;

    /// <summary>Names its asset pack, such as "dart_night".</summary>
    string FeatureKey { get; }

    /// <summary>Switched on, or still handing over what is owed.</summary>
    bool IsFeatureEnabled { get; }

    int UnlockLevel { get; }

    /// <summary>Switched on, and open to this player.</summary>
    bool IsUnlocked { get; }

    /// <summary>The feature is locked, and would show its unlock level in the menu if it were the next to open.</summary>
    bool IsTeaserCandidate { get; }

    bool HasActiveEvent { get; }

    long RemainingMs { get; }

    /// <summary>
    /// How many rewards the player has earned or bought here and must still be paid. Falls only when they are.
    /// </summary>
    int OwedCount { get; }

    /// <summary>The round on record, running or over; empty between rounds.</summary>
    string RoundId => "";

    /// <summary>
    /// The round is over and has won nothing. No screen opens for that: the button tells of it until the next level, and then the
    /// invitation to the next round.
    /// </summary>
    bool HasEmptyResult => false;

    /// <summary>
    /// How the last round ended, as a rank or a number of wins, if it won nothing and no screen has told it yet. It is told once.
    /// </summary>
    int? TakeUntoldResult() => null;

    /// <summary>What keeps the feature closed whatever the player's level is, in words for testers.</summary>
    string? ClosedBecause => null;

    /// <summary>Further conditions for showing its button, as text for a tester's report.</summary>
    string GateDetails => "";

    /// <summary>Starts and ends rounds by the clock. Called every frame, so it must not allocate when nothing is due.</summary>
    void Tick();

    /// <summary>
    /// Until it is disposed, the feature counts as enabled even if it is switched off: what is being handed over is still paid.
    /// </summary>
    IDisposable? BeginHandover() => null;
}
