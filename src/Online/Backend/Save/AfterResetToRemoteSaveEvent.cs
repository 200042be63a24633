namespace DorvoBrumo.Backend.Save;

/// <summary>Raised after all listeners have handled the <see cref="ResetToRemoteSaveEvent"/>.</summary>
public readonly struct AfterResetToRemoteSaveEvent : IEvent
{
    public bool IsConsumed => false;
}
