using System.Text;
using Desktop;
using Desktop.Start;
using Engine.Drawing;

// Windows would show "?" for every letter that its old code page lacks.
if (OperatingSystem.IsWindows()) Console.OutputEncoding = Encoding.UTF8;

if (StartOptions.AsksForHelp(args))
{
    Console.WriteLine(StartOptions.Help);
    return 0;
}

StartOptions options;
try { options = StartOptions.Parse(args); }
catch (StartException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}

try
{
    using (new SureEnd())
    using (var game = GameProgram.Start(options)) game.Run();
    return 0;
}
catch (AlreadyRunningException e)
{
    Console.WriteLine(e.Message);
    return 0;
}
catch (StartException e)
{
    Console.Error.WriteLine(e.Message);

    // Whoever started the game with a double click sees no terminal.
    GameWindow.ShowProblem(GameProgram.Title, e.Message);
    return 1;
}
