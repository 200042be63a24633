using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.Loop;

namespace Game.Tests.Backend;

/// <summary>The game in a process of its own: online until it is killed, or offline to see what it loads.</summary>
static class OnlineProgram
{
    public const string Argument = "sync-until-killed";
    public const string OfflineArgument = "list-assemblies";

    /// <summary>Prints a line at each stage of sign-in, upload and reset.</summary>
    public static void Run(string dataFolder, string address)
    {
        App.DataFolder = dataFolder;
        Platform.SecureStore = new FileSecureStore(Path.Combine(dataFolder, FileSecureStore.FolderName));
        BackendConfig.UseServer(address);
        GameTest.StartGame(TimeProvider.System);
        var (backend, save) = (BackendService.Instance, PlayerSaveService.Instance);
        string last = "";
        while (true)
        {
            FrameLoop.RunFrame(0.02);
            Thread.Sleep(1);
            if (!save.IsSwitchResetPending && !GrantLedger.IsBalanced) Console.WriteLine("LOST:" + GrantLedger.Text);
            if (backend.IsSessionSettled && !save.IsResetPending && !save.IsFlushInFlight && last.Contains("False False False"))
            {
                GrantLedger.Grant(GrantLedger.Numbers(GrantLedger.Text).Length + 1);
                save.OnLevelEnded();
            }

            string now = $"state: {backend.Auth!.IsReady} {backend.Link.IsConnecting} {save.IsFlushInFlight} {save.IsResetPending}";
            if (now != last) Console.WriteLine(last = now);
        }
    }

    public static void ListAssemblies(string dataFolder)
    {
        App.DataFolder = dataFolder;
        GameTest.StartGame(TimeProvider.System);
        GrantLedger.Grant(1);
        _ = BackendService.Instance.Leaderboards.GetGlobalPlayerBoardAsync();
        for (int i = 0; i < 100; i++) FrameLoop.RunFrame(0.3);
        App.Shutdown();
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies()) Console.WriteLine("loaded: " + assembly.GetName().Name);
    }
}
