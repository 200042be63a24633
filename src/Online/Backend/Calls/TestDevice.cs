using System.Globalization;
using Engine.Device;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>Makes this device a tester's, by the code that the server's dashboard shows.</summary>
static class TestDevice
{
    /// <summary>Never fails; gives a sentence about the outcome.</summary>
    /// <param name="hub">Null while there is no connection.</param>
    public static async Task<string> AdvertiseAsync(GameHubConnection? hub, string? code)
    {
        if (hub == null) return "Backend not connected — open the game online and try again";
        try { return DescribeAnswer(await hub.AdvertiseTestDevice(Describe(code))); }
        catch (Exception e) { return "Failed: " + e.Message; }
    }

    static AdvertiseTestDeviceDto Describe(string? code) => new()
    {
        Code = (code ?? "").Trim().ToUpperInvariant(),
        DeviceName = Platform.Facts.Name,
        DeviceModel = Platform.Facts.Model,
        OperatingSystem = Platform.Facts.OperatingSystem,
        AppVersion = App.Version,
        BuildNumber = int.TryParse(CommonAnalyticsValues.BuildNumber, CultureInfo.InvariantCulture, out int build) ? build : 0,
    };

    static string DescribeAnswer(CallResult<AdvertiseTestDeviceResponseDto>? result) => result switch
    {
        null => "Failed: No response from backend",
        { ClientException: { } failure } => "Failed: " + failure.Message,
        { Success: false } => "Failed: " + (result.Message ?? "Unknown backend error"),
        { Value1: null } => "Failed: Empty response from backend",
        { Value1: var answer } => answer.Status switch
        {
            "registered" => "Registered as a test user — listening dashboard: " + answer.ListenerOwner,
            "already_registered" => "Already a test user (nothing changed) — dashboard: " + answer.ListenerOwner,
            "not_listening" => "Nobody is listening for that code — press Start listening on the dashboard and check the code",
            "rate_limited" => "Too fast — wait a few seconds and try again",
            _ => $"Failed: Unknown registration status '{answer.Status}'",
        },
    };
}
