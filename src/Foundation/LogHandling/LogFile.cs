using System.Collections.Concurrent;
using System.Globalization;
using System.Text;
using Engine.Device;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation;

/// <summary>The log of this run. Logging only queues a line; a background thread writes and flushes each one.</summary>
public sealed class LogFile : ILogTarget
{
    const int MaxMessageLength = 16384;
    const string TimeFormat = "yyyy-MM-dd HH:mm:ss.fff";

    static readonly string[] s_levelNames = ["ERROR", "ASSERT", "WARNING", "LOG", "EXCEPTION"];

    readonly string m_filePath;
    readonly ConcurrentQueue<LogFileEntry> m_logQueue = new();
    readonly AutoResetEvent m_signal = new(false);
    readonly StringBuilder m_line = new(2048);
    FileStream m_fileStream;
    int m_loggedEntryCount;

    public LogFile(string filePath)
    {
        if (Current != null) throw new InvalidOperationException("Only one log file can be active at a time");
        m_filePath = filePath;
        m_fileStream = Open(FileMode.Create);
        Current = this;
        Write(BuildHeader());
        new Thread(WriteQueued) { Name = "LogFileThread", IsBackground = true, Priority = ThreadPriority.Lowest }.Start();
    }

    public static LogFile? Current { get; private set; }

    public void Write(LogType logType, string message)
    {
        m_logQueue.Enqueue(new LogFileEntry(DateTime.Now, TimeUtility.FrameCount, logType, message));
        m_signal.Set();
    }

    public void LogMessage(LogType logType, string message) => Write(logType, message);

    public void LogException(Exception exception, EngineObject? context, string builtMessage) =>
        Write(LogType.Exception, builtMessage);

    /// <summary>Waits until everything logged so far has reached the disk.</summary>
    public void Flush()
    {
        for (int i = 0; i < 1000 && !m_logQueue.IsEmpty; i++) Thread.Sleep(5);
    }

    static string BuildHeader()
    {
        var facts = Platform.Facts;
        string[] fields =
        [
            DateTime.Now.ToString(TimeFormat, CultureInfo.InvariantCulture),
            $"did: {facts.Id}",
            $"uid: {OutsideServices.Firebase?.Auth.CurrentUser?.UserId ?? "unknown"}",
            facts.SystemName,
            facts.Model,
            facts.OperatingSystem,
            facts.Language,
            App.Version,
            $".NET {System.Environment.Version}",
            $"{(ApplicationUtility.IsSandbox ? "Sandbox" : "Store")} / {facts.InstallerName}",
        ];
        var header = new StringBuilder();
        foreach (string field in fields) header.Append("    @ ").Append(field).Append('\n');
        return header.Append("    \n\n    ").Append('@', 70).Append("\n\n").ToString();
    }

    void WriteQueued()
    {
        while (true)
        {
            m_signal.WaitOne();
            while (m_logQueue.TryPeek(out var entry))
            {
                try { Write(BuildLine(entry)); }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                {
                    // A full disk or a locked folder must not end the game; the line is lost, the next one is tried again.
                }

                m_logQueue.TryDequeue(out _);
            }
        }
    }

    string BuildLine(in LogFileEntry entry)
    {
        string level = (int)entry.LogType is >= 0 and < 5 ? s_levelNames[(int)entry.LogType] : "UNKNOWN";
        m_line.Clear().Append(
            CultureInfo.InvariantCulture,
            $"## {m_loggedEntryCount++,6}  |  {entry.Time.ToString(TimeFormat, CultureInfo.InvariantCulture)}  |  "
            + $"F{entry.Frame,7}  |  ");
        m_line.Append(' ', 9 - level.Length).Append('[').Append(level).Append("]  |  ");
        if (entry.Message.Length <= MaxMessageLength) m_line.Append(entry.Message);
        else
        {
            m_line.Append(entry.Message, 0, MaxMessageLength)
                .Append("...... (Truncated ").Append(entry.Message.Length).Append(" -> ").Append(MaxMessageLength).Append(')');
        }
        return m_line.Append('\n').ToString();
    }

    void Write(string text)
    {
        // The folder may have been deleted while the game runs.
        if (!m_fileStream.CanWrite || !File.Exists(m_filePath))
        {
            m_fileStream.Dispose();
            m_fileStream = Open(FileMode.Append);
        }

        m_fileStream.Write(Encoding.UTF8.GetBytes(text));
        m_fileStream.Flush();
    }

    FileStream Open(FileMode mode)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(m_filePath)!);
        return new FileStream(m_filePath, mode, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete);
    }
}

/// <summary>A queued line of the log file.</summary>
readonly record struct LogFileEntry(DateTime Time, int Frame, LogType LogType, string Message);
