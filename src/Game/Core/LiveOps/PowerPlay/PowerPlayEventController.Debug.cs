namespace Core.LiveOps.PowerPlay;

/// <summary>Short cuts for the options panel.</summary>
public sealed partial class PowerPlayEventController
{
    public void DebugAdjustScore(int delta)
    {
        if (!IsSessionLive) Log.Warning($"{LogTag} DebugAdjustScore ignored — no live session to score in.");
        else if (delta > 0 || (delta < 0 && SessionScore > 0)) AddScore(delta);
    }

    public void DebugBankWin() => OnLevelWon(0, LevelDifficulty.Normal);

    public void DebugBankHardWin() => OnLevelWon(0, LevelDifficulty.Hard);

    public void DebugBankSuperHardWin() => OnLevelWon(0, LevelDifficulty.SuperHard);

    public void DebugEndSessionNow()
    {
        if (State.SessionActive) State.SessionEndMs = NowMs;
        SaveAndNotify();
    }

    public void DebugStartNewWindow()
    {
        (State.WindowStartMs, State.WindowEndMs, State.CooldownEndMs) = (0, 0, 0);
        State.ClearSession();
        SaveAndNotify();
    }

    public void DebugClearCooldown()
    {
        (State.CooldownEndMs, State.CooldownWasSuccess) = (0, false);
        SaveAndNotify();
    }

    public void DebugWipeState()
    {
        (State, IsResolveInterrupted) = (new PowerPlayState(), false);
        SaveAndNotify();
    }
}
