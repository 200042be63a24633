using DorvoBrumo.Backend;
using Engine.Loop;

namespace Core.Options;

/// <summary>Registers this device with the server as one for tests.</summary>
sealed class TestUserOptions : DebugOptions
{
    const string NoValue = "—";

    string m_advertiseResult = NoValue;

    [Option("Test User")] public string Listener_Code { get; set => field = value?.Trim().ToUpperInvariant() ?? ""; } = "";

    [Option("Test User")]
    public void Advertise_Test_User()
    {
        if (Listener_Code.Length == 0) m_advertiseResult = "Type the 2-digit code shown on the dashboard first";
        else BackendService.Instance.AdvertiseTestDevice(Listener_Code, ShowResult);

        void ShowResult(string result) => m_advertiseResult = $"{Time.LocalNow:HH:mm:ss} {result}";
    }

    [Option("Test User")] public string Advertise_Result => m_advertiseResult;

    [Option("Test User")] public string User_Id => Config.Get(BackendService.FirebaseUserIdKey, NoValue);
}
