namespace DorvoBrumo.Backend.Save;

/// <summary>The disk holds the server's save, and nobody has read it yet.</summary>
public readonly struct BeforeResetToRemoteSaveEvent : IEvent
{
    public bool IsConsumed => false;
}
