namespace Foundation;

/// <summary>A background download of a bundle, shared by any number of requests.</summary>
/// <param name="startTime">Seconds on the clock of the game.</param>
sealed class BundleDownloadOperation(string bundleName, UInt128 hash, float startTime, RetryPolicy retryPolicy)
{
    public string BundleName { get; } = bundleName;

    public UInt128 Hash { get; } = hash;

    public float StartTime { get; } = startTime;

    /// <summary>Set by a caller that can't go on without the bundle, to make it retry sooner.</summary>
    public RetryPolicy RetryPolicy { get; } = retryPolicy;

    /// <summary>The current attempt; null between two.</summary>
    public BundleDownload? Request { get; set; }

    /// <summary>How many requests wait for it.</summary>
    public int Awaiters { get; set; }
}
