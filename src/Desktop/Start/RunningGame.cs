using System.IO.Pipes;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Engine.Drawing;
using Engine.Loop;
using Foundation;

namespace Desktop.Start;

/// <summary>
/// Connects a second start of the game with the one that runs already, which then comes to the front and follows the link that
/// the second was started with. Systems hand over links that way. Only the same OS account with the same data folder is heard.
/// </summary>
public sealed partial class RunningGame : IDisposable
{
    const int AnyProcess = -1;

    /// <summary>About as many seconds, which is longer than a game needs to end.</summary>
    const int MostTries = 15;

    static readonly TimeSpan s_patienceOfTry = TimeSpan.FromSeconds(1);

    readonly CancellationTokenSource m_end = new();

    RunningGame(string dataFolder) => _ = Task.Run(() => ListenAsync(PipeName(dataFolder)));

    public static RunningGame Listen(string dataFolder) => new(dataFolder);

    /// <summary>
    /// Locks the folder for this start. A game that is just ending answers nobody and still holds it for a moment, so this waits.
    /// </summary>
    /// <returns>Null if another game holds the folder but doesn't answer.</returns>
    /// <exception cref="AlreadyRunningException">Another game runs on, and has got the link.</exception>
    public static IDisposable? TakeFolder(string dataFolder, string link)
    {
        for (int tries = 0; tries < MostTries; tries++)
        {
            if (DataFolderLock.TryTake(dataFolder) is { } taken) return taken;
            if (TryReach(dataFolder, link)) throw new AlreadyRunningException();
        }

        return null;
    }

    /// <summary>Called by a second start. False if the first doesn't answer.</summary>
    public static bool TryReach(string dataFolder, string link)
    {
        if (OperatingSystem.IsWindows()) AllowSetForegroundWindow(AnyProcess);
        try
        {
            using var pipe = new NamedPipeClientStream(".", PipeName(dataFolder), PipeDirection.Out, PipeOptions.CurrentUserOnly);
            pipe.Connect(s_patienceOfTry);
            pipe.Write(Encoding.UTF8.GetBytes(link));
            return true;
        }
        catch (Exception e) when (e is TimeoutException or IOException or UnauthorizedAccessException) { return false; }
    }

    /// <summary>To be called as soon as the game ends: whoever starts it now wants a new one.</summary>
    public void Dispose() => m_end.Cancel();

    async Task ListenAsync(string name)
    {
        try
        {
            while (!m_end.IsCancellationRequested)
            {
                await using var pipe = new NamedPipeServerStream(
                    name, PipeDirection.In, maxNumberOfServerInstances: 1, PipeTransmissionMode.Byte,
                    PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
                await pipe.WaitForConnectionAsync(m_end.Token);
                using var reader = new StreamReader(pipe);
                string link = await reader.ReadToEndAsync(m_end.Token);
                MainThread.Post(() => ComeForward(link));
            }
        }
        catch (OperationCanceledException)
        {
            // The game ends.
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Links can't be handed to the running game: {e.Message}");
        }
    }

    static void ComeForward(string link)
    {
        GameWindow.Current?.Raise();
        if (link.Length > 0) App.OpenLink(link);
    }

    static string PipeName(string dataFolder)
    {
        string folder = OperatingSystem.IsLinux() ? dataFolder : dataFolder.ToUpperInvariant();
        return "topple-beach-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(folder)))[..16];
    }

    /// <summary>Windows lets only the program that the player has just started bring a window to the front, or pass this on.</summary>
    [LibraryImport("user32.dll")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AllowSetForegroundWindow(int process);
}
