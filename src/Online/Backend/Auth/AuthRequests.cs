using System.Net.Mime;
using System.Text;
using System.Text.Json;
using ZarederIdeve.Contracts.Auth;

namespace DorvoBrumo.Backend.Auth;

/// <summary>The REST endpoints for identity, on the same host as the hub.</summary>
/// <param name="refusedAltogether">Called when the server has its own login switched off.</param>
sealed class AuthRequests(
    BackendRoute route, string gameId, string platform, string build, bool sandbox, Action<string> log, Action refusedAltogether)
{
    const int MaxAnswerBytes = 1 << 20;

    /// <summary>Redirections aren't followed: they would take the player's token to another address.</summary>
    static readonly Lazy<HttpClient> s_http = new(() =>
        new HttpClient(new SocketsHttpHandler { AllowAutoRedirect = false, UseCookies = false })
        {
            Timeout = TimeSpan.FromSeconds(20),
            MaxResponseContentBufferSize = MaxAnswerBytes,
        });

    int m_openRequests;

    public bool IsWaitingForAnswer => m_openRequests > 0;

    /// <summary>"https://host/game" gives "https://host".</summary>
    public static string RestBaseFromHubUrl(string? hubUrl)
    {
        string url = (hubUrl ?? "").TrimEnd('/');
        int lastSlash = url.LastIndexOf('/');
        return lastSlash > url.IndexOf("://", StringComparison.Ordinal) + 2 ? url[..lastSlash] : url;
    }

    public static bool ReadUseRelay(string json)
    {
        try
        {
            return JsonElement.Parse(json) is { ValueKind: JsonValueKind.Object } root
                && root.TryGetProperty("use_relay", out var hint) && hint.ValueKind == JsonValueKind.True;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <summary>Never throws for network errors: the answer then has no status.</summary>
    public async Task<AuthAnswer> PostAsync(string path, object body)
    {
        const BackendRoute.Channel Channel = BackendRoute.Channel.Rest;
        string url = RestBaseFromHubUrl(route.GetHubUrl(out bool onRelay)) + path;
        var stallAfter = route.StallTimeout;
        bool isReported = false;
        m_openRequests++;
        try
        {
            var send = Task.Run(() => SendAsync(url, body));
            if (!await send.EndsWithin(stallAfter))
            {
                isReported = true;
                log($"{path} has no answer after {stallAfter.TotalSeconds:0}s from the {BackendRoute.NameOf(onRelay)} host "
                    + "— counted as a stall.");
                route.ReportStall(Channel, onRelay);
            }

            var (status, text) = await send;
            isReported = true;
            route.ReportAnswered(Channel, onRelay);
            return status is >= 200 and < 300 ? await ReadSessionAsync(status, text) : ReadRefusal(path, status, text);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException or JsonException)
        {
            log($"{path} failed without an answer ({e.GetType().Name}: {e.Message}).");
            if (isReported) return default;
            if (e is OperationCanceledException) route.ReportStall(Channel, onRelay);
            else route.ReportFailure(Channel, onRelay);
            return default;
        }
        finally
        {
            m_openRequests--;
        }
    }

    async Task<(int Status, string Text)> SendAsync(string url, object body)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, url);
        request.Content = new StringContent(JsonSerializer.Serialize(body), Encoding.UTF8, MediaTypeNames.Application.Json);
        request.Headers.TryAddWithoutValidation(HubSettings.GameIdHeader, gameId);
        if (sandbox) request.Headers.TryAddWithoutValidation(HubSettings.ClientSandboxHeader, "true");
        if (platform.Length > 0) request.Headers.TryAddWithoutValidation(HubSettings.PlatformHeader, platform);
        if (build.Length > 0) request.Headers.TryAddWithoutValidation(HubSettings.ActiveBuildHeader, build);
        using var response = await s_http.Value.SendAsync(request);
        return ((int)response.StatusCode, await response.Content.ReadAsStringAsync());
    }

    async Task<AuthAnswer> ReadSessionAsync(int status, string text)
    {
        var session = await Task.Run(() => JsonSerializer.Deserialize<AuthSessionResponse>(text));
        route.OnServerAnswer(ReadUseRelay(text));
        // An empty "{}" from a proxy must not count as a session, or it would replace a valid login.
        return new AuthAnswer(status, session is { PlayerId.Length: > 0, AccessToken.Length: > 0 } ? session : null, null);
    }

    AuthAnswer ReadRefusal(string path, int status, string text)
    {
        var answer = new AuthAnswer(status, null, JsonSerializer.Deserialize<AuthErrorResponse>(text)?.Error);
        if (answer.ToStep() == StepResult.Legacy) refusedAltogether();
        else if (status is >= 500 or 429) log($"{path} answered {status} {answer.Error} — will retry.");
        return answer;
    }
}

/// <param name="StatusCode">0 if there was no answer.</param>
readonly record struct AuthAnswer(int StatusCode, AuthSessionResponse? Session, string? Error)
{
    /// <summary>The server has rejected the login permanently.</summary>
    public bool IsTerminal401 =>
        StatusCode == 401 && Error is AuthErrorCodes.RefreshTokenInvalid or AuthErrorCodes.TokenRevoked;

    public StepResult ToStep() =>
        StatusCode == 403 && Error == AuthErrorCodes.TalvenAuthDisabled ? StepResult.Legacy : StepResult.Retry;
}

/// <summary>How a way of signing in has ended.</summary>
enum StepResult
{
    None = 0,
    Done = 1,

    /// <summary>This method doesn't apply, or was refused.</summary>
    Next = 2,

    /// <summary>No usable answer: all is tried again later.</summary>
    Retry = 3,

    Legacy = 4,
}
