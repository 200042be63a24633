namespace Foundation.Promises;

/// <summary>What every pending wait has.</summary>
public interface IWaitState
{
    CancellationToken CancellationToken { get; }
}
