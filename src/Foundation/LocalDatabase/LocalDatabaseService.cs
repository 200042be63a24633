using System.Globalization;
using Engine.Logging;
using Engine.Loop;

namespace Foundation;

/// <summary>Owns the folder of the local databases and opens each of them once.</summary>
public sealed class LocalDatabaseService
{
    /// <summary>Databases of lower versions are deleted at the start.</summary>
    const int Version = 7;

    readonly Dictionary<string, DocumentDb> m_databases = new(8, StringComparer.Ordinal);

    static LocalDatabaseService() => FreshStart.Add(() =>
    {
        foreach (var database in Instance.m_databases.Values) database.Dispose();
        Instance.m_databases.Clear();
    });

    public static LocalDatabaseService Instance { get; } = new();

    static string Root => Path.Combine(App.DataFolder, "db");

    static string Folder => FolderOf(Version);

    /// <summary>Time to live and limit count only for the first call of a name.</summary>
    internal DocumentDb GetOrCreateDatabase(string name, TimeSpan? timeToLive = null, int? maxDocuments = null)
    {
        if (m_databases.TryGetValue(name, out var database)) return database;
        database = Open(Path.Combine(Folder, name + ".db"), timeToLive, maxDocuments);
        database.TruncateAndDefragment();
        m_databases[name] = database;
        return database;
    }

    /// <summary>Packs all databases for the support and returns the archive's path.</summary>
    public string ExportDatabases()
    {
        if (!Directory.Exists(Folder)) throw new DirectoryNotFoundException($"Database directory not found: {Folder}");
        string path = Path.Combine(App.DataFolder, "db_export.zip");
        CompressionUtility.CompressDirectory(Folder, path);
        return path;
    }

    static string FolderOf(int version) => Path.Combine(Root, "v" + version.ToString(CultureInfo.InvariantCulture));

    /// <summary>Where nothing can be written, the game goes on with a copy that lasts until its end.</summary>
    static DocumentDb Open(string path, TimeSpan? timeToLive, int? maxDocuments)
    {
        try
        {
            Directory.CreateDirectory(Folder);
            return new DocumentDb(path, timeToLive, maxDocuments);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            EngineLog.Exception(new IOException($"Database {path} can't be opened. What this run writes to it won't last.", exception));
            string copy = Path.Combine(Directory.CreateTempSubdirectory().FullName, Path.GetFileName(path));
            if (File.Exists(path)) File.Copy(path, copy);
            return new DocumentDb(copy, timeToLive, maxDocuments);
        }
    }
}
