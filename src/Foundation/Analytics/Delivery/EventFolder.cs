namespace Foundation;

/// <summary>A folder with one file per event. Files are written atomically, so a crash leaves no partial one.</summary>
public sealed class EventFolder(string path)
{
    /// <summary>Shared by all events: a partial file left by a crash is overwritten by the next event.</summary>
    const string TemporaryName = "writing.tmp";

    readonly Lock m_writing = new();

    public string Path { get; } = path;

    /// <summary>False when it can't be written; the log says why.</summary>
    public bool Write(string name, ReadOnlySpan<byte> bytes)
    {
        try
        {
            lock (m_writing)
            {
                Directory.CreateDirectory(Path);
                File.WriteAllBytes(PathOf(TemporaryName), bytes);
                File.Move(PathOf(TemporaryName), PathOf(name), overwrite: true);
            }

            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException("AnalyticsManager: Failed to save event to cache: " + name, exception));
            return false;
        }
    }

    public byte[] Read(string name) => File.ReadAllBytes(PathOf(name));

    /// <summary>The names of all events, in no order.</summary>
    public IEnumerable<string> List() =>
        Directory.Exists(Path) ? Directory.EnumerateFiles(Path, "*.txt").Select(file => System.IO.Path.GetFileName(file)) : [];

    public void Delete(string name)
    {
        try { File.Delete(PathOf(name)); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException("AnalyticsManager: Failed to delete event from cache: " + name, exception));
        }
    }

    /// <summary>Keeps the newest files only.</summary>
    public void Trim(int mostFiles)
    {
        string[] names = [.. List()];
        if (names.Length <= mostFiles) return;
        var oldestFirst = names.OrderBy(name => File.GetLastWriteTimeUtc(PathOf(name)));
        foreach (string name in oldestFirst.Take(names.Length - mostFiles)) Delete(name);
    }

    string PathOf(string name) => System.IO.Path.Combine(Path, name);
}
