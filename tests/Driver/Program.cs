using Driver;

// Without a life's number: reads the script and plays each life of the program in a process of its own, so that a second
// "start" is a real restart. With one: plays that life.
if (args.Length is not (2 or 5))
{
    Console.Error.WriteLine("Usage: Driver SCRIPT OUTPUT\n" + Script.Help);
    return 2;
}

try
{
    var script = Script.Read(args[0]);
    return args.Length == 2
        ? LifeStarter.PlayAll(script, args[0], args[1])
        : new ScriptPlayer(args[1], args[3], TimeSpan.Parse(args[4])).Play(script.Lives[int.Parse(args[2])]);
}
catch (ScriptException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
