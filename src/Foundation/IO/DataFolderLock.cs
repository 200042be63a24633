namespace Foundation;

/// <summary>
/// Keeps a second copy of the game off the same data folder: both would write the same files. The system releases the lock when
/// the process ends, even after a crash.
/// </summary>
public static class DataFolderLock
{
    const int WindowsSharingViolation = 32, WindowsLockViolation = 33, LinuxWouldBlock = 11, MacWouldBlock = 35;

    /// <summary>Null when another running copy holds the folder. Hold on to the result as long as the game runs.</summary>
    public static IDisposable? TryTake(string folder)
    {
        Directory.CreateDirectory(folder);
        try
        {
            return new FileStream(Path.Combine(folder, "running.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException exception) when (IsTaken(exception))
        {
            return null;
        }
    }

    /// <summary>Any other error, such as that of a disk that became read-only, says nothing of another copy.</summary>
    static bool IsTaken(IOException exception) => OperatingSystem.IsWindows()
        ? (exception.HResult & 0xFFFF) is WindowsSharingViolation or WindowsLockViolation
        : exception.HResult is LinuxWouldBlock or MacWouldBlock;
}
