namespace Foundation;

/// <summary>
/// Keeps a second copy of the game off the same data folder: both would write the same files. The system releases the lock when
/// the process ends, even after a crash.
/// </summary>
public sealed class DataFolderLock : IDisposable
{
    const int WindowsSharingViolation = 32, WindowsLockViolation = 33, LinuxWouldBlock = 11, MacWouldBlock = 35;

    readonly FileStream? m_file;

    DataFolderLock(FileStream? file) => m_file = file;

    /// <summary>Null when another running copy holds the folder. Hold on to the result as long as the game runs.</summary>
    public static DataFolderLock? TryTake(string folder)
    {
        string path = Path.Combine(folder, "running.lock");
        try
        {
            Directory.CreateDirectory(folder);
            return new DataFolderLock(new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        catch (IOException exception) when (IsTaken(exception))
        {
            return null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException($"Nothing can be written to {folder}. The game runs, but keeps nothing.", exception));
            return new DataFolderLock(null);
        }
    }

    /// <summary>Any other error, such as that of a disk that became read-only, says nothing of another copy.</summary>
    static bool IsTaken(IOException exception) => OperatingSystem.IsWindows()
        ? (exception.HResult & 0xFFFF) is WindowsSharingViolation or WindowsLockViolation
        : exception.HResult is LinuxWouldBlock or MacWouldBlock;

    public void Dispose() => m_file?.Dispose();
}
