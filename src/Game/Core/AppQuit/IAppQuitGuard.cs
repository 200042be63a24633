namespace Core.AppQuit;

/// <summary>Has something at stake that a player must not save by ending the program.</summary>
public interface IAppQuitGuard
{
    /// <summary>No other guard has the same.</summary>
    string GuardKey { get; }

    /// <summary>False if nothing is at stake now.</summary>
    bool TryCaptureState(out string? payload);

    /// <summary>The last run ended with something at stake: with what, and when it was last seen.</summary>
    void OnAbruptQuit(string payload, DateTime quitTimeUtc);
}
