using Engine.Logging;

namespace Foundation;

/// <summary>A line on its way to the log file.</summary>
readonly record struct LogFileEntry(DateTime Time, int Frame, LogType LogType, string Message);
