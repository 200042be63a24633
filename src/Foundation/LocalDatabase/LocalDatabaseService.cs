using System.Globalization;
using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>Owns the folder of the local databases and opens each of them once.</summary>
public sealed class LocalDatabaseService : Service<LocalDatabaseService>
{
    /// <summary>Databases of lower versions are deleted at the start.</summary>
    const int Version = 7;

    const string DownloadedDatabase = "iap_records";
    const long MostDownloadedBytes = 64 << 20;

    static readonly TimeSpan s_downloadTimeout = TimeSpan.FromMinutes(1);
    static readonly Dictionary<string, DocumentDb> s_databases = new(8, StringComparer.Ordinal);

    static LocalDatabaseService() => FreshStart.Add(CloseAll);

    /// <summary>The URL that <see cref="DownloadDatabaseAndQuit"/> downloads from. Empty in shipped builds.</summary>
    [Authored] public string DownloadUrl { get; set; } = "";

    public override int ExecutionOrder => -10_000_000;

    static string Root => Path.Combine(App.DataFolder, "db");

    static string Folder => FolderOf(Version);

    public override void OnCreate()
    {
        base.OnCreate();
        for (int version = Version - 1; version > 0; version--)
        {
            if (Directory.Exists(FolderOf(version))) Directory.Delete(FolderOf(version), recursive: true);
        }
    }

    /// <summary>For the program's start: without its records, the game could pay or sell something twice.</summary>
    /// <exception cref="IOException">Another program holds one of the files.</exception>
    /// <exception cref="UnauthorizedAccessException">One of them is write-protected.</exception>
    public static void CheckFiles()
    {
        if (!Directory.Exists(Folder)) return;
        foreach (string path in Directory.GetFiles(Folder, "*.db"))
            SafeFile.OpenPatiently(() => File.Open(path, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite)).Dispose();
    }

    /// <summary>Time to live and limit count only for the first call of a name.</summary>
    internal static DocumentDb GetOrCreateDatabase(string name, TimeSpan? timeToLive = null, int? maxDocuments = null)
    {
        if (s_databases.TryGetValue(name, out var database)) return database;
        Directory.CreateDirectory(Folder);
        database = SafeFile.OpenPatiently(() => new DocumentDb(PathOf(name), timeToLive, maxDocuments));
        database.TruncateAndDefragment();
        s_databases[name] = database;
        return database;
    }

    /// <summary>Call before replacing the file. Caches of that name can't be used any more; new ones open it again.</summary>
    public static bool Close(string name)
    {
        if (!s_databases.Remove(name, out var database)) return false;
        database.Dispose();
        return true;
    }

    /// <summary>Packs all databases for the support and returns the archive's path.</summary>
    public static string ExportDatabases()
    {
        if (!Directory.Exists(Folder)) throw new DirectoryNotFoundException($"Database directory not found: {Folder}");
        // An outside reader shouldn't have to know which records are outdated.
        foreach (var database in s_databases.Values) database.Defragment();
        string path = Path.Combine(App.DataFolder, "db_export.zip");
        CompressionUtility.CompressDirectory(Folder, path);
        return path;
    }

    /// <summary>For developers: replaces the local purchase records with downloaded ones, effective at the next start.</summary>
    public async Promise DownloadDatabaseAndQuit()
    {
        // No hash vouches for this file, unlike for packs.
        if (!WebAddress.IsSafe(DownloadUrl))
        {
            Log.Error("Failed to download database: its address must be an https one, or lie on this machine.");
            return;
        }

        Directory.CreateDirectory(Folder);
        string path = PathOf(DownloadedDatabase);
        string temporaryPath = SafeFile.TemporaryPathOf(path);
        using var download = new FileDownload(DownloadUrl, temporaryPath, MostDownloadedBytes, s_downloadTimeout);
        if (!await download.Completion)
        {
            File.Delete(temporaryPath);
            Log.Error($"Failed to download database: {download.Error}");
            return;
        }

        Close(DownloadedDatabase);
        File.Move(temporaryPath, path, overwrite: true);
        Log.Message($"Database downloaded to: {path}");
        App.Quit();
    }

    /// <summary>Deletes all data. Databases that are open stay usable, and are empty.</summary>
    public static void DeleteAll()
    {
        if (!Directory.Exists(Folder)) return;
        foreach (string path in Directory.GetFiles(Folder))
        {
            if (s_databases.TryGetValue(Path.GetFileNameWithoutExtension(path), out var database)) database.Clear();
            else File.Delete(path);
        }
    }

    static string PathOf(string name) => Path.Combine(Folder, name + ".db");

    static string FolderOf(int version) => Path.Combine(Root, "v" + version.ToString(CultureInfo.InvariantCulture));

    static void CloseAll()
    {
        foreach (var database in s_databases.Values) database.Dispose();
        s_databases.Clear();
    }
}
