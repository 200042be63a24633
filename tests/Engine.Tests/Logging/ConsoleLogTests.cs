using Engine.Logging;

namespace Engine.Tests.Logging;

public sealed class ConsoleLogTests
{
    [Fact]
    public void What_cannot_be_printed_stops_nothing()
    {
        var terminal = Console.Error;
        Console.SetError(new FullDisk());
        try
        {
            new ConsoleLogHandler().Write(LogType.Warning, null, "");
            new ConsoleLogHandler().WriteException(new IOException(), null);
        }
        finally { Console.SetError(terminal); }
    }

    sealed class FullDisk : StringWriter
    {
        public override void WriteLine(string? value) => throw new IOException();
    }
}
