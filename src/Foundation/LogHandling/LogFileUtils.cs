using System.Globalization;
using System.IO.Compression;
using Engine.Device;

namespace Foundation;

/// <summary>The folder of log files: one per run, of which the newest are kept; packs them for bug reports.</summary>
public static class LogFileUtils
{
    const string TimeFormat = "yyyy-MM-dd_HH-mm-ss";

    static string LogFolder => Path.Combine(ApplicationUtility.PersistentDataPath, "Logs");

    static string ZipFolder => Path.Combine(ApplicationUtility.PersistentDataPath, "LogsZip");

    public static LogFile CreateLogFile() => new(Path.Combine(LogFolder, $"log_{Now()}.log"));

    public static void ClearLogs(int keepCount)
    {
        Directory.CreateDirectory(LogFolder);
        foreach (var file in NewestFirst(LogFolder, SearchOption.TopDirectoryOnly).Skip(keepCount)) file.Delete();
    }

    /// <summary>Packs all logs now and returns the archive's path.</summary>
    public static string ZipLogs()
    {
        string archive = NewArchivePath();
        CompressDirectory(LogFolder, archive, long.MaxValue);
        return archive;
    }

    /// <summary>Packs the newest logs on a worker, as many as fit in the given raw size but at least one.</summary>
    public static async Promise<string> ZipLogsAsync(long maxRawSize)
    {
        string archive = NewArchivePath();
        string logs = LogFolder;
        await Task.Run(() => CompressDirectory(logs, archive, maxRawSize));
        return archive;
    }

    /// <summary>
    /// Packs the newest files of a folder, as many as fit in the given raw size but at least one, without
    /// <see cref="PersonalData"/>.
    /// </summary>
    public static void CompressDirectory(string dir, string outputPath, long maxRawSize)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(outputPath)!);
        long total = 0;
        var fitting = NewestFirst(dir, SearchOption.AllDirectories)
            .TakeWhile(file => (total += file.Length) <= maxRawSize || total == file.Length);
        using var archive = new ZipArchive(File.Create(outputPath), ZipArchiveMode.Create);
        foreach (var file in fitting)
        {
            using var log = new StreamReader(FileUtility.OpenShared(file.FullName));
            using var entry = new StreamWriter(archive.CreateEntry(file.Name).Open());
            while (log.ReadLine() is { } line) entry.Write(PersonalData.RemoveFrom(line) + '\n');
        }
    }

    static string NewArchivePath() => Path.Combine(ZipFolder, $"{Platform.Facts.Id}_logs_{Now()}.zip");

    static string Now() => DateTime.Now.ToString(TimeFormat, CultureInfo.InvariantCulture);

    static IEnumerable<FileInfo> NewestFirst(string folder, SearchOption depth) =>
        new DirectoryInfo(folder).GetFiles("*", depth).OrderByDescending(static f => f.LastWriteTimeUtc);
}
