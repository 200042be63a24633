using Engine.Content;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using Foundation.Rendering;

namespace Foundation.Tests;

/// <summary>Base of tests that store something: a fresh folder, and an unexpected problem in the log fails the test.</summary>
[LeavesGameContext]
public abstract class StorageTest : IDisposable
{
    readonly ILogHandler m_handlerBefore = EngineLog.Handler;
    readonly string m_contentBefore = App.ContentFolder;
    readonly RecordedLog m_log = new();

    protected StorageTest()
    {
        MainThread.Claim();
        App.DataFolder = Folder;
        EngineLog.Handler = m_log;
        Repeatable.Begin();
        PrepareServices();
    }

    protected string Folder { get; } = Directory.CreateTempSubdirectory("toys-").FullName;

    public virtual void Dispose()
    {
        GC.SuppressFinalize(this);
        Repeatable.Forget();
        ContentFiles.Reset();
        App.ContentFolder = m_contentBefore;
        EngineLog.Handler = m_handlerBefore;
        Directory.Delete(Folder, recursive: true);
        m_log.ExpectNoProblems();
    }

    /// <summary>Only what was asked to be saved is there, as after a crash.</summary>
    protected static void StartAgain()
    {
        GlobalSave.CurrentFile.WaitForPendingSave();
        Repeatable.Restart();
        PrepareServices();
    }

    protected static void RunFrames(int count, double seconds = 1 / 60.0)
    {
        for (int i = 0; i < count; i++) FrameLoop.RunFrame(seconds);
    }

    /// <summary>Prepares the services that modules take for granted, whatever is tested.</summary>
    internal static void PrepareServices()
    {
        DataAsset.Create<BuildParameters>().PrepareSingletonInstance();
        DataAsset.Create<AdaptiveFPSService>().PrepareSingletonInstance();
    }

    /// <summary>From now on no save reaches the disk, until the folder that is returned is deleted.</summary>
    protected static string FillDisk()
    {
        GlobalSave.CurrentFile.WaitForPendingSave();

        // Where a folder is in the way, no file can be written.
        return Directory.CreateDirectory(Path.Combine(App.DataFolder, "saves", "android", "default.json.tmp")).FullName;
    }

    protected string PathOf(string name) => Path.Combine(Folder, name);

    /// <summary>All log lines other than warnings and errors.</summary>
    protected IReadOnlyList<string> LogMessages => m_log.Messages;

    /// <summary>The warnings and errors since the last call, each with its causes on the same line.</summary>
    protected string[] TakeProblems() => m_log.TakeProblems();
}
