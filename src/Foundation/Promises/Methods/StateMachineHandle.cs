namespace Foundation.Promises;

/// <summary>One suspension of an asynchronous method; valid for one resumption.</summary>
readonly record struct StateMachineHandle(StateMachineContainer Container, int Version)
{
    public void Resume(Action? resumeContextAction) => Container.Resume(Version, resumeContextAction);

    /// <summary>The method will never resume.</summary>
    public void Drop() => Container.Drop(Version);
}
