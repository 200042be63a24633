/*
 * Wraps hub calls as awaitable methods that hand back data or null instead of throwing. SendAsync
 * is the common path: it checks the connection, awaits the delegate on the current hub, passes the
 * envelope to Ok for logging and turns an exception into null. CallAsync builds on it and unwraps
 * Value1 from a successful envelope. Methods that must tell an empty answer from a failed one call
 * SendAsync themselves.
 */
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.Backend;

/// <summary>
/// The simple hub calls. Null or false means that nothing was received (offline, lost or refused); the log says which.
/// </summary>
public sealed partial class BackendService
{
    public Task<ReportReferralAttributionResponseDto?> ReportReferralAttributionAsync(ReportReferralAttributionDto dto) =>
        CallAsync("ReportReferralAttribution", hub => hub.ReportReferralAttribution(dto));

    public Task<GetReferralAttributionResponseDto?> GetReferralAttributionAsync() =>
        CallAsync("GetReferralAttribution", hub => hub.GetReferralAttribution(new GetReferralAttributionDto()));

    public Task<GetRefereeAttributionsResponseDto?> GetRefereeAttributionsAsync(int limit, DateTime updatedAfter) =>
        CallAsync("GetRefereeAttributions", hub => hub.GetRefereeAttributions(new GetRefereeAttributionsDto(limit, updatedAfter)));

    public Task<ReportAdEcpmResponseDto?> ReportAdEcpmAsync(ReportAdEcpmDto dto) =>
        CallAsync("ReportAdEcpm", hub => hub.ReportAdEcpm(dto));

    public async Task<List<NewsItemDto>?> GetNewsFeedAsync()
    {
        var result = await SendAsync("GetNewsFeed", hub => hub.GetNewsFeed(new GetNewsFeedDto()));
        // An empty list means that the server answered without items, null that the call failed. A
        // success whose Value1 or Items is null therefore becomes [].
        return result is { Success: true } ? result.Value1?.Items ?? [] : null;
    }

    public async Task<List<IAPRecord>?> GetIAPRecordsAsync()
    {
        var result = await SendAsync("GetIAPRecords", hub => hub.GetIAPRecords(new GetIAPRecordsDto()));
        return result is { Success: true } ? result.Value1?.Records ?? [] : null;
    }

    public async Task<GetBakedDataResponseDto?> GetBakedDataAsync(string context, int knownVersion)
    {
        string label = $"GetBakedData({context})";
        var data = await CallAsync(label, hub => hub.GetBakedData(new() { Context = context, KnownVersion = knownVersion }));
        // Null stands for a failed call as well as for a success without a record, and neither has
        // a version to log.
        if (data != null) LogInfo($"{label}: {data.Code} v{data.Version}.");
        return data;
    }

    /// <summary>Whether the call succeeded. Logs the reason if not.</summary>
    public bool Ok(CallResult? result, string what)
    {
        // ClientException is tested before Success, so that a local failure is logged with its own
        // message and not as a rejection with an error code.
        if (result == null) Log.Warning($"[BackendService] {what} returned no envelope.");
        else if (result.ClientException is { } failure)
            Log.Warning($"[BackendService] {what} failed on the client: {failure.Message}");
        else if (!result.Success) Log.Warning($"[BackendService] {what} rejected (code {result.ErrorCode}): {result.Message}");
        else return true;
        return false;
    }

    /// <summary>The answer's record if the call has succeeded.</summary>
    async Task<T?> CallAsync<T>(string label, Func<IGameHubServer, Task<CallResult<T>>> call) where T : class =>
        await SendAsync(label, call) is { Success: true } result ? result.Value1 : null;

    /// <summary>The envelope, successful or not; null at once while there is no connection. Never throws.</summary>
    async Task<CallResult<T>?> SendAsync<T>(string label, Func<IGameHubServer, Task<CallResult<T>>> call)
    {
        // The delegate isn't run while offline, and nothing is queued for later.
        if (!IsConnected) return null;
        try
        {
            // Awaited inside the try, so that a task that faults later is caught too, not only a
            // throw from the delegate itself.
            var result = await call(m_hub!);
            // Called for its logging only. A rejected envelope is still returned, since a caller
            // may act on its ErrorCode, as UpdatePlayerSaveAsync does.
            Ok(result, label);
            return result;
        }
        catch (Exception e)
        {
            Log.Warning($"[BackendService] {label} transport failure: {e.Message}");
            return null;
        }
    }
}
