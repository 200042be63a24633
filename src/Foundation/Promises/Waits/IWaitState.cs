namespace Foundation.Promises;

/// <summary>The state that all pending waits share.</summary>
public interface IWaitState
{
    CancellationToken CancellationToken { get; }
}
