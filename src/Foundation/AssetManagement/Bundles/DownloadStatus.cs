/*
 * Holds byte counts and a done flag for ProvideHandle.DownloadStatus.
 */
namespace Foundation;

public readonly record struct DownloadStatus(long TotalBytes, long DownloadedBytes, bool IsDone);
