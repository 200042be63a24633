using Core.Gameplay;

namespace Driver;

/// <summary>For looking at the arenas, whichever level is open.</summary>
public static class ArenaCommands
{
    [Command("arena NAME", "puts the level into Beach, Forest, Meadow, Water or Desert")]
    static void Show(Session session, string name) => Arenas.Show(name);

    [Command("throw COUNT", "throws so many toys off the table, the highest first")]
    static void Throw(Session session, int count) => Arenas.Throw(count);

    [Topic("arena", "floating, buried: whether anything is", OnRequest = true)]
    static object Arena() => new
    {
        Floating = WaterSurface.Instance != null && WaterSurface.Instance.FloaterCount > 0,
        Buried = SandGround.Active != null && Obstacle.Alive.Any(SandGround.Active.Holds),
    };
}
