using Bench;
using Desktop.Start;
using Engine.Loop;

var benches = new Dictionary<string, Action>
{
    ["arenas"] = ArenasBench.Run,
    ["level"] = LevelBench.Run,
    ["menu"] = MenuBench.Run,
    ["start"] = StartBench.Run,
    ["window"] = WindowBench.Run,
};

if (args is [WindowBench.RunArgument, .. var options])
{
    WindowBench.Play(options);
    return 0;
}

if (args.Length != 1 || !benches.TryGetValue(args[0], out var bench))
{
    Console.Error.WriteLine($"Usage: Bench {string.Join('|', benches.Keys)}");
    return 2;
}

App.ContentFolder = Folders.FindContent();
bench();
return 0;
