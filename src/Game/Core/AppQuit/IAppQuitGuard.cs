namespace Core.AppQuit;

/// <summary>A feature with state that a player must not be able to protect by killing the program.</summary>
public interface IAppQuitGuard
{
    /// <summary>Unique among all guards.</summary>
    string GuardKey { get; }

    /// <summary>False if nothing is at stake now.</summary>
    bool TryCaptureState(out string? payload);

    /// <summary>Called after a run that ended with something at stake, with the payload and the time of its capture.</summary>
    void OnAbruptQuit(string payload, DateTime quitTimeUtc);
}
