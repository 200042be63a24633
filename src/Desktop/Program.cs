using Desktop;
using Desktop.Start;

if (StartOptions.AsksForHelp(args))
{
    Console.WriteLine(StartOptions.Help);
    return 0;
}

try
{
    using var game = new GameProgram(StartOptions.Parse(args));
    game.Run();
    return 0;
}
catch (StartException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
