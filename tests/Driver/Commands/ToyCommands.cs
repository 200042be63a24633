using System.Numerics;
using System.Text.Json.Nodes;
using Core;
using Core.Gameplay;
using Engine.Maths;
using Engine.Objects;

namespace Driver;

/// <summary>
/// Every kind of toy against every way to end it, on every floor. Two toys of a kind stand beside two magnets. All must count, and the
/// level must be won.
/// </summary>
static class ToyCommands
{
    const float TableHeight = 2.2f;

    /// <summary>In seconds: the longest way to end toys, and what it takes to shoot those that are left.</summary>
    const float LongestWay = 6, LongestEnd = 150;

    static readonly string[] s_ways = ["ball", "burst", "throw", "Tnt", "BigBall", "Piercing", "FairyDust", "Barrage"];

    /// <summary>With ground, water and sand.</summary>
    static readonly LevelArena[] s_arenas = [LevelArena.Forest, LevelArena.Water, LevelArena.Desert];

    static EntityDatabase Database => LevelController.Instance!.EntityDatabase!;

    static BallController Cannon => BallController.Instance!;

    [Command("end toys", "all kinds in all ways; each fault begins with the line that repeats it")]
    static void EndAll(Session session)
    {
        OpenScene(session);
        var kinds = Database.All.OfType<Obstacle>().DistinctBy(static toy => (toy.GetType(), toy.Type, toy.Size, toy.Explodes));
        var cases = from arena in s_arenas from toy in kinds from way in s_ways select (toy.Owner.Name, way, arena);
        var (count, faults) = (0, 0);
        foreach (var (name, way, arena) in cases)
        {
            count++;
            try { End(session, name, way, arena); }
            catch (ScriptException e)
            {
                faults++;
                session.Problems.Add($"end {name} {way} {arena}: {e.Message}");
            }
        }

        Console.WriteLine($"{faults} of {count} went wrong");
    }

    [Command("end TOY WAY ARENA", "two of them, by a ball, burst, throw, Tnt or booster, such as Piercing; then the level must be won")]
    static void End(Session session, string name, string way, LevelArena arena)
    {
        OpenScene(session);
        Watcher.Watch(session);
        if (Database.Get(name) is not Obstacle toy) throw new ScriptException($"There is no toy {name}.");
        Rng.Shared = new Rng(1);
        new LevelStand(session.RunFrames).Open(Build(toy, way == "Tnt", arena));
        session.RunUntil(static () => Cannon.CanShoot, 5);
        session.RunSeconds(0.5);
        Use(session, way);
        if (!session.TryRunUntil(static () => LevelPlayer.IsOver, LongestWay)) LevelCommands.Play(session, LongestEnd);
        LevelCommands.ExpectWin(session);
    }

    /// <summary>Without the menu, whose screens would follow each win.</summary>
    static void OpenScene(Session session)
    {
        if (UIController.Instance == null) return;
        Scenes.Load(GameplayCameraSwitch.SceneName, SceneLoadMode.Alone);
        session.RunFrames(2);
    }

    static LevelData Build(Obstacle toy, bool hasTnt, LevelArena arena)
    {
        float middle = toy is Wormhole ? 1 : toy.Size.Y / 2, half = toy.Size.X / 2 + 0.01f, beside = 2 * half + 0.55f;
        var table = Place("Table_Rect", 0, 0);
        table.Custom = new JsonObject { ["w"] = 15, ["d"] = 3 };
        List<EntityData?> entities =
        [
            table, Place(toy.Owner.Name, -half, middle), Place(toy.Owner.Name, half, middle),
            Place("MagnetRed_1", -beside, 0.5f), Place("MagnetBlue_1", -beside - 1.05f, 0.5f),
        ];
        if (hasTnt) entities.Add(Place("Tnt_1", 0, toy.Size.Y + 0.5f));
        return new LevelData { MoveCount = 40, Arena = arena, Entities = entities };
    }

    static EntityData Place(string id, float x, float height) => new() { Id = id, Position = new Vector3(x, TableHeight + height, 0) };

    static void Use(Session session, string way)
    {
        var toys = LevelWatch.Toys;
        var target = toys.MaxBy(toy => way == "Tnt" && toy is Tnt)!.Owner.Position;
        switch (way)
        {
            case "throw":
                Arenas.Throw(toys.Count);
                return;
            case "FairyDust" or "Barrage":
                BoosterCommands.Use(session, way);
                return;
            case "BigBall" or "Piercing":
                BoosterCommands.Use(session, way);
                session.RunUntil(static () => Cannon.CanShoot, 3);
                break;
        }

        for (int balls = way == "burst" ? 5 : 1; balls > 0; balls--)
        {
            Cannon.LaunchCurrentBall(target);
            session.RunFrames(4);
        }
    }
}
