namespace Foundation;

/// <summary>Downloads a file to disk in the background, without retries.</summary>
public sealed class FileDownload : IDisposable
{
    const int BufferSize = 81_920;

    /// <summary>A host that doesn't even take the call is given up long before the download's own limit.</summary>
    static readonly HttpClient s_client =
        new(new SocketsHttpHandler { ConnectTimeout = TimeSpan.FromSeconds(10) }) { Timeout = Timeout.InfiniteTimeSpan };

    readonly CancellationTokenSource m_end;
    long m_received;

    /// <param name="maxBytes">A larger file is given up.</param>
    public FileDownload(string url, string path, long maxBytes, TimeSpan timeout)
    {
        m_end = new CancellationTokenSource(timeout);
        Completion = Task.Run(() => FetchAsync(url, path, maxBytes, m_end.Token));
    }

    /// <summary>Never fails; true if the whole file is there.</summary>
    public Task<bool> Completion { get; }

    public bool IsDone => Completion.IsCompleted;

    public bool HasSucceeded => Completion is { IsCompletedSuccessfully: true, Result: true };

    /// <summary>Bytes so far.</summary>
    public long Received => Interlocked.Read(ref m_received);

    /// <summary>Bytes in all; 0 as long as the server hasn't said.</summary>
    public long Length { get; private set; }

    /// <summary>0 when no answer came.</summary>
    public int ResponseCode { get; private set; }

    /// <summary>What went wrong; null unless it failed.</summary>
    public string? Error { get; private set; }

    public void Abort() => m_end.Cancel();

    public void Dispose()
    {
        m_end.Cancel();
        m_end.Dispose();
    }

    async Task<bool> FetchAsync(string url, string path, long maxBytes, CancellationToken ct)
    {
        try
        {
            using var response = await s_client.GetAsync(url, HttpCompletionOption.ResponseHeadersRead, ct);
            ResponseCode = (int)response.StatusCode;
            response.EnsureSuccessStatusCode();
            Length = response.Content.Headers.ContentLength ?? 0;
            await using var content = await response.Content.ReadAsStreamAsync(ct);
            await using var file = File.Create(path);
            byte[] buffer = new byte[BufferSize];

            // Lets an observer reject a file that is too large by the bytes received.
            while (Received <= maxBytes && await content.ReadAsync(buffer, ct) is > 0 and var count)
            {
                await file.WriteAsync(buffer.AsMemory(0, count), ct);
                Interlocked.Add(ref m_received, count);
            }

            if (Received > maxBytes) Error = $"The file is larger than {maxBytes} bytes.";
            return Error == null;
        }
        catch (Exception e)
        {
            Error = e.Message;
            return false;
        }
    }
}
