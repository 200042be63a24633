using Foundation;

namespace Core.Gameplay;

/// <summary>Fetches a file over the network into a file on the disk, beside the main thread.</summary>
sealed class PackDownload : IDisposable
{
    public const int MaxBytes = 32 << 20;

    const int BufferSize = 81_920;

    static readonly TimeSpan s_timeout = TimeSpan.FromSeconds(60);

    readonly CancellationTokenSource m_end = new(s_timeout);
    readonly Task<bool> m_work;
    long m_received;

    public PackDownload(string url, string path) => m_work = Task.Run(() => FetchAsync(url, path));

    public bool IsDone => m_work.IsCompleted;

    /// <summary>The whole file is there.</summary>
    public bool HasSucceeded => m_work is { IsCompletedSuccessfully: true, Result: true };

    public long Received => Interlocked.Read(ref m_received);

    public void Abort() => m_end.Cancel();

    public void Dispose()
    {
        m_end.Cancel();
        m_end.Dispose();
    }

    async Task<bool> FetchAsync(string url, string path)
    {
        try
        {
            using var client = new HttpClient();
            using var response = await client.GetAsync(url, HttpCompletionOption.ResponseHeadersRead, m_end.Token);
            if (!response.IsSuccessStatusCode) return false;
            await using var content = await response.Content.ReadAsStreamAsync(m_end.Token);
            await using var file = File.Create(path);
            byte[] buffer = new byte[BufferSize];

            // The frame loop ends what grows too large; until it looks, the disk takes no more than one buffer beyond.
            while (Received <= MaxBytes && await content.ReadAsync(buffer, m_end.Token) is > 0 and var count)
            {
                await file.WriteAsync(buffer.AsMemory(0, count), m_end.Token);
                Interlocked.Add(ref m_received, count);
            }

            return Received <= MaxBytes;
        }
        catch (Exception e) when (e is HttpRequestException or IOException or OperationCanceledException or InvalidOperationException or UriFormatException)
        {
            return false;
        }
    }
}
