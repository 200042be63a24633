namespace DorvoBrumo.Backend.Save;

/// <summary>Services, variables and countdowns have read the server's save: what shows them is out of date.</summary>
public readonly struct ResetToRemoteSaveEvent : IEvent
{
    public bool IsConsumed => false;
}
