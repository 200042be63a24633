/*
 * Downloads a bundle to a temporary zip and adds it to the cache in a background task that the
 * constructor starts. The owner polls IsDone, reads the errors and then disposes of it.
 */
namespace Foundation;

/// <summary>One attempt to fetch a bundle into the <see cref="BundleCache"/>.</summary>
public sealed class BundleDownload : IDisposable
{
    /// <summary>
    /// 1 GiB, the limit for the zip; the unpacked size has its own in BundleCache.
    /// </summary>
    const long MaxBytes = 1L << 30;

    static readonly TimeSpan s_timeout = TimeSpan.FromSeconds(300);

    readonly FileDownload m_file;
    readonly Task m_work;

    public BundleDownload(string url, string bundleName, UInt128 hash)
    {
        string path = BundleCache.NewDownloadPath();
        m_file = new FileDownload(url, path, MaxBytes, s_timeout);
        m_work = Task.Run(() => Store(path, bundleName, hash));
    }

    /// <summary>
    /// True only once the bundle is verified and unpacked too, or something has failed, not as soon
    /// as the bytes have arrived.
    /// </summary>
    public bool IsDone => m_work.IsCompleted;

    public bool HasSucceeded => m_work.IsCompletedSuccessfully;

    public int ResponseCode => m_file.ResponseCode;

    /// <summary>The error of the transfer.</summary>
    public string? Error => m_file.Error;

    /// <summary>The error found in the downloaded data.</summary>
    public string? DataError => m_file.HasSucceeded ? m_work.Exception?.GetBaseException().Message : null;

    /// <summary>
    /// Stays 0 while the length isn't known, which also avoids a division by zero.
    /// </summary>
    public float Progress => m_file.Length > 0 ? m_file.Received / (float)m_file.Length : 0;

    public long DownloadedBytes => m_file.Received;

    public void Abort() => m_file.Abort();

    public void Dispose() => m_file.Dispose();

    async Task Store(string path, string bundleName, UInt128 hash)
    {
        try
        {
            if (!await m_file.Completion) throw new IOException(m_file.Error);
            BundleCache.Add(bundleName, hash, path);
        }
        finally
        {
            // Runs after failures too; File.Delete doesn't throw if no file was written.
            File.Delete(path);
        }
    }
}
