using System.Net.Http.Headers;
using System.Text;
using Engine.Logging;

namespace Foundation;

/// <summary>
/// An upload over HTTP: made with <see cref="PostJson(string, string, bool)"/> or <see cref="PutZip"/>, given its headers, and
/// sent once. It doesn't retry. Call it from the main thread, which it never blocks.
/// </summary>
public sealed class WebRequest
{
    const int PostTimeout = 60;
    const int MostResponseBytes = 16 << 20;

    /// <summary>Redirections aren't followed: they would take the body and the caller's keys to another address.</summary>
    static readonly HttpClient s_client = new(new SocketsHttpHandler
    {
        AllowAutoRedirect = false,
        UseCookies = false,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        MaxResponseContentBufferSize = MostResponseBytes,
    };

    readonly HttpRequestMessage m_request;
    readonly ByteArrayContent m_content;
    int m_timeout;

    WebRequest(HttpMethod method, string url, byte[] body, string contentType, bool isCompressed, int timeout)
    {
        m_content = new ByteArrayContent(body);
        m_request = new HttpRequestMessage(method, url) { Content = m_content };
        m_request.Headers.ExpectContinue = true;
        m_timeout = timeout;
        SetHeader("Accept", "*/*");
        SetHeader("Content-Type", contentType);
        if (isCompressed) SetHeader("Content-Encoding", "gzip");
    }

    public static Promise<WebRequest> PostJson(string url, string json, bool compress) =>
        PostJson(url, Encoding.UTF8.GetBytes(json), compress);

    public static async Promise<WebRequest> PostJson(string url, byte[] json, bool compress)
    {
        byte[] body = compress ? await CompressionUtility.CompressAsync(json) : json;
        return new WebRequest(HttpMethod.Post, url, body, "application/json; charset=UTF-8", compress, PostTimeout);
    }

    public static async Promise<WebRequest> PutZip(string url, byte[] zip, bool compress, int timeout)
    {
        byte[] body = compress ? await CompressionUtility.CompressAsync(zip) : zip;
        return new WebRequest(HttpMethod.Put, url, body, "application/zip", compress, timeout);
    }

    /// <summary>Takes the place of an earlier value.</summary>
    public WebRequest SetHeader(string name, string value)
    {
        bool isOfContent = name.StartsWith("Content-", StringComparison.OrdinalIgnoreCase);
        HttpHeaders headers = isOfContent ? m_content.Headers : m_request.Headers;
        headers.Remove(name);
        headers.TryAddWithoutValidation(name, value);
        return this;
    }

    /// <param name="timeout">Seconds until the whole answer must have come.</param>
    public WebRequest SetTimeout(int timeout)
    {
        m_timeout = timeout;
        return this;
    }

    /// <summary>A cancelled request ends like one without an answer. Even the quickest ends in a later frame.</summary>
    public async Promise<RequestResult> SendAsync(CancellationToken ct = default)
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(ct);
        end.CancelAfter(TimeSpan.FromSeconds(m_timeout));
        // The first request of a process loads and prepares much of the platform's network code before its first wait.
        return await Task.Run(() => Exchange(end.Token))
            .ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.ForceYielding);
    }

    /// <summary>For callers that aren't async methods.</summary>
    public void Send(Action<RequestResult>? onResult = null)
    {
        SendAndNotify().Forget();

        async Promise SendAndNotify()
        {
            var result = await SendAsync();
            try { onResult?.Invoke(result); }
            catch (Exception e) { Log.Exception(new CallbackException("WebRequest callback failed", e)); }
        }
    }

    async Task<RequestResult> Exchange(CancellationToken ct)
    {
        using var request = m_request;
        try
        {
            using var response = await s_client.SendAsync(request, ct);
            // Read as text, an answer in an unknown character set would count as none.
            using var reader = new StreamReader(await response.Content.ReadAsStreamAsync(ct), Encoding.UTF8);
            string text = await reader.ReadToEndAsync(ct);
            string? error = response.IsSuccessStatusCode ? null : $"HTTP {(int)response.StatusCode} {response.ReasonPhrase}";
            return new RequestResult(response.IsSuccessStatusCode, (long)response.StatusCode, text, error);
        }
        catch (OperationCanceledException)
        {
            return new RequestResult(false, 0, "", "The request was cancelled or took too long.");
        }
        catch (Exception exception) when (exception is HttpRequestException or IOException or InvalidOperationException)
        {
            return new RequestResult(false, 0, "", exception.Message);
        }
    }
}
