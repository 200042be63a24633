namespace Foundation;

/// <summary>
/// Keeps a second copy of the game off the same data folder: both would write the same files. The system releases the lock when
/// the process ends, even after a crash.
/// </summary>
public sealed class DataFolderLock : IDisposable
{
    const int WindowsSharingViolation = 32, WindowsLockViolation = 33, LinuxWouldBlock = 11, MacWouldBlock = 35;

    readonly string m_path;
    FileStream? m_file;

    DataFolderLock(string path, FileStream? file) => (m_path, m_file) = (path, file);

    /// <summary>
    /// Null when another running copy holds the folder. Hold on to the result as long as the game runs, and <see cref="Renew"/> it.
    /// </summary>
    public static DataFolderLock? TryTake(string folder)
    {
        string path = Path.Combine(folder, "running.lock");
        try
        {
            return new DataFolderLock(path, Open(path));
        }
        catch (IOException exception) when (IsTaken(exception))
        {
            return null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException($"Nothing can be written to {folder}. The game runs, but keeps nothing.", exception));
            return new DataFolderLock(path, null);
        }
    }

    /// <summary>
    /// Takes the lock again if its file was deleted, with the whole folder maybe: most systems allow that, and would let a second
    /// copy start. To be called every now and then.
    /// </summary>
    public void Renew()
    {
        // Nothing is ever written to it, so this is the moment at which it was made.
        if (m_file == null || File.GetLastWriteTimeUtc(m_path) == File.GetLastWriteTimeUtc(m_file.SafeFileHandle)) return;
        try
        {
            var file = Open(m_path);
            m_file.Dispose();
            m_file = file;
            Log.Warning($"{Path.GetDirectoryName(m_path)} was deleted while the game runs. It is written anew.");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException("The data folder was deleted while the game runs, and can't be locked again.", exception));
            m_file.Dispose();
            m_file = null;
        }
    }

    static FileStream Open(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
    }

    /// <summary>Any other error, such as that of a disk that became read-only, says nothing of another copy.</summary>
    static bool IsTaken(IOException exception) => OperatingSystem.IsWindows()
        ? (exception.HResult & 0xFFFF) is WindowsSharingViolation or WindowsLockViolation
        : exception.HResult is LinuxWouldBlock or MacWouldBlock;

    public void Dispose() => m_file?.Dispose();
}
