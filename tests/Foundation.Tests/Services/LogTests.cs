using System.IO.Compression;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;

namespace Foundation.Tests.Services;

public sealed class LogTests : StorageTest
{
    public const string CrashArgument = "crash";

    [Fact]
    public void A_line_reaches_the_log_file_in_its_form()
    {
        LogHandler.Initialize();
        EngineLog.Warning("mind the gap");
        EngineLog.Message(new string('x', 20_000));
        Log.Exception(new AggregateException("outer", new InvalidOperationException("inner")));
        try { throw new TracelessException(); }
        catch (TracelessException e) { EngineLog.Exception(e); }
        EngineLog.Error("stuck", new SceneObject("Door").Add<Hinge>());
        LogFile.Current!.Flush();

        string file = Assert.Single(Directory.GetFiles(PathOf("Logs")));
        using var reader = new StreamReader(new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        string text = reader.ReadToEnd();
        Assert.Matches(
            @"\n##      0  \|  \d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3}  \|  F +\d+  \|    \[WARNING\]  \|  mind the gap\n", text);
        Assert.Contains("...... (Truncated 20000 -> 16384)\n", text);
        Assert.Contains("InvalidOperationException: inner", text);
        Assert.Contains("TracelessException: hidden\nNo stack trace available", text);
        Assert.Contains("stuck ( Door )", text);
        Assert.Contains("\n\n Rethrown as: AggregateException: outer (inner)", text);

        using var archive = ZipFile.OpenRead(LogFileUtils.ZipLogs());
        Assert.Equal(Path.GetFileName(file), Assert.Single(archive.Entries).Name);
    }

    [Fact]
    public void What_ends_the_program_stands_in_its_log()
    {
        using var program =
            KilledProgram.Start(KilledProgram.Dotnet, ["exec", typeof(LogTests).Assembly.Location, CrashArgument, Folder]);
        program.WaitForExit();
        Assert.Contains("InvalidOperationException: out of tune", File.ReadAllText(Assert.Single(Directory.GetFiles(PathOf("Logs")))));
    }

    internal static void Crash(string dataFolder)
    {
        App.DataFolder = dataFolder;
        LogHandler.Initialize();
        var thread = new Thread(static () => throw new InvalidOperationException("out of tune"));
        thread.Start();
        thread.Join();
    }

    sealed class Hinge : Component;

    /// <summary>An exception without a stack trace, as some script engines throw.</summary>
    sealed class TracelessException() : Exception("hidden")
    {
        public override string? StackTrace => null;
    }
}
