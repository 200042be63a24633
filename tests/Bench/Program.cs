using Bench;
using Desktop.Start;
using Engine.Loop;

var benches = new Dictionary<string, Action>
{
    ["analytics"] = AnalyticsBench.Run,
    ["animation"] = AnimationBench.Run,
    ["arenas"] = ArenasBench.Run,
    ["content"] = ContentBench.Run,
    ["core"] = CoreBench.Run,
    ["frame"] = FrameBench.Run,
    ["level"] = LevelBench.Run,
    ["list"] = ListBench.Run,
    ["menu"] = MenuBench.Run,
    ["particles"] = ParticlesBench.Run,
    ["physics"] = PhysicsBench.Run,
    ["pools"] = PoolsBench.Run,
    ["save"] = SaveBench.Run,
    ["sound"] = SoundBench.Run,
    ["start"] = StartBench.Run,
    ["tweens"] = TweensBench.Run,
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
