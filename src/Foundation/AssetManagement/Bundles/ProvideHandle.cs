using Engine.Content;

namespace Foundation;

/// <summary>One request for a bundle, shared by the requester and the provider, which answers once.</summary>
public sealed class ProvideHandle(BundleLocation location) : IPackRequest
{
    Func<bool>? m_waitForCompletion;
    Func<float>? m_progress;
    Func<DownloadStatus>? m_downloadStatus;

    public BundleLocation Location { get; } = location;

    public bool IsDone { get; private set; }

    /// <summary>Null until it is done, and if it failed.</summary>
    public AssetBundle? Result { get; private set; }

    public Exception? Error { get; private set; }

    /// <summary>From 0 to 1.</summary>
    public float Progress => IsDone ? 1 : m_progress?.Invoke() ?? 0;

    public DownloadStatus DownloadStatus => m_downloadStatus?.Invoke() ?? new DownloadStatus(0, 0, IsDone);

    /// <summary>Blocks the main thread until the bundle is loaded or has failed.</summary>
    public AssetBundle? WaitForCompletion()
    {
        while (!IsDone)
        {
            m_waitForCompletion?.Invoke();
            if (!IsDone) Thread.Sleep(1);
        }
        return Result;
    }

    void IPackRequest.WaitForCompletion() => WaitForCompletion();

    public void Complete(AssetBundle? result, Exception? error = null)
    {
        if (IsDone) throw new InvalidOperationException($"The request for {Location} has been answered before.");
        (IsDone, Result, Error) = (true, result, error);
    }

    /// <param name="waitForCompletion">Called repeatedly during a synchronous wait; false if it needs more time.</param>
    internal void SetWaitForCompletionCallback(Func<bool> waitForCompletion) => m_waitForCompletion = waitForCompletion;

    internal void SetProgressCallbacks(Func<float> progress, Func<DownloadStatus> downloadStatus) =>
        (m_progress, m_downloadStatus) = (progress, downloadStatus);
}
