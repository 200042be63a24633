using System.Runtime.ExceptionServices;
using Engine.Loop;

namespace Engine.Content;

/// <summary>
/// One request to the <see cref="Catalogue"/>. It completes in a later frame, or at once if it is waited for. The caller must
/// release it exactly once.
/// </summary>
public abstract class AssetHandle : IOperation
{
    /// <summary>False once released.</summary>
    public bool IsValid { get; private set; } = true;

    public bool IsDone => Status != AssetStatus.None;

    public AssetStatus Status { get; private set; }

    /// <summary>What went wrong; null unless the request failed.</summary>
    public Exception? Error { get; private set; }

    /// <summary>From 0 to 1.</summary>
    public float Progress => IsDone ? 1 : Pack?.Progress ?? 0;

    /// <summary>The remote pack that must be there first.</summary>
    internal IPackRequest? Pack { get; init; }

    internal bool IsReady => IsDone || !IsValid || Pack is not { IsDone: false };

    /// <summary>Finishes the request before the call returns.</summary>
    public void WaitForCompletion()
    {
        if (IsDone || !IsValid) return;
        try
        {
            Pack?.WaitForCompletion();
            if (Pack?.Error is { } error) ExceptionDispatchInfo.Throw(error);
            Work();
            Status = AssetStatus.Succeeded;
        }
        catch (Exception e)
        {
            Error = e;
            Status = AssetStatus.Failed;
        }
    }

    public void Release()
    {
        if (!IsValid) return;
        IsValid = false;
        ReleaseResult();
    }

    private protected abstract void Work();

    private protected abstract void ReleaseResult();
}

public enum AssetStatus
{
    /// <summary>Not finished yet.</summary>
    None,

    Succeeded,
    Failed,
}
