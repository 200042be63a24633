using Engine.Logging;

namespace Foundation;

/// <summary>A queued line of the log file.</summary>
readonly record struct LogFileEntry(DateTime Time, int Frame, LogType LogType, string Message);
