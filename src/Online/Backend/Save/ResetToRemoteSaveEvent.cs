namespace DorvoBrumo.Backend.Save;

/// <summary>Services, variables and countdowns have read the server's save: views of them must refresh.</summary>
public readonly struct ResetToRemoteSaveEvent : IEvent
{
    public bool IsConsumed => false;
}
