namespace DorvoBrumo.Backend.Save;

/// <summary>Everybody has heard of the <see cref="ResetToRemoteSaveEvent"/>.</summary>
public readonly struct AfterResetToRemoteSaveEvent : IEvent
{
    public bool IsConsumed => false;
}
