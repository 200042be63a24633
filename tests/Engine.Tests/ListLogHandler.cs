using Engine.Logging;
using Engine.Objects;

namespace Engine.Tests;

sealed class ListLogHandler : ILogHandler
{
    public List<string> Messages { get; } = [];

    public List<string> Problems { get; } = [];

    public void Write(LogType type, EngineObject? context, string text) => (type == LogType.Log ? Messages : Problems).Add(text);

    public void WriteException(Exception exception, EngineObject? context) =>
        Problems.Add(exception.InnerException is { } cause ? $"{exception.Message}: {cause.Message}" : exception.Message);
}
