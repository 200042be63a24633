using Driver;

// A life is one run of the program. Without a life's index as argument: reads the script and plays each life in a process of its
// own, so that a second "start" is a real restart. With one: plays that life.
var look = Look.AsWritten;
if (args.Length is not (2 or 4) && !(args.Length == 3 && Enum.TryParse(args[2], ignoreCase: true, out look)))
{
    Console.Error.WriteLine(
        $"Usage: Driver SCRIPT OUTPUT [wide|turkish|resized]\n\n{Command.Help}\n\nTopics of print, expect and until:\n{Topic.Help}");
    return 2;
}

try
{
    var script = Script.Read(args[0]);
    if (args.Length < 4) return LifeStarter.PlayAll(script, args[0], args[1], look) ? 0 : 1;
    new Session(script, args[1], args[3]).Play(script.Lives[int.Parse(args[2])]);
    return 0;
}
catch (ScriptException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
