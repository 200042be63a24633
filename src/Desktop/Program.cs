using Desktop;
using Desktop.Start;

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
