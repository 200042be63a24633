namespace Bench;

/// <summary>What the framework's everyday calls cost, each compared with the plain .NET way.</summary>
static partial class CoreBench
{
    public static void Run()
    {
        Promises();
        Events();
        Storage();
        Native();
    }
}
