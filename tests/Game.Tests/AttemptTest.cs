using Core.Gameplay;
using Engine.Content;

namespace Game.Tests;

/// <summary>Base of tests that play a level of their own in the real gameplay scene.</summary>
public abstract class AttemptTest : GameTest
{
    const string Collection = "test_attempt";

    protected static LevelController Controller => LevelController.Instance!;

    protected static Obstacle[] Toys =>
        [.. Scenes.FindComponents<Obstacle>().Where(static toy => toy.Owner.Scene!.Name == "Gameplay")];

    /// <summary>Opens the scene with a level and waits until it can be played.</summary>
    /// <param name="entities">Of the document, such as {"Id": "Can_2"}.</param>
    protected void Play(string entities, int moves = 3, string header = "")
    {
        WriteLevel(1, entities, moves, header);
        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(2);
        LevelCollectionService.Collection = Collection;
        Load(1);
    }

    protected static void Load(int level)
    {
        Controller.LoadLevelAsync(level).Forget();
        RunSeconds(1);
    }

    protected void WriteLevel(int number, string entities, int moves = 3, string header = "")
    {
        string file = PathOf($"more/levels/{Collection}/{number:00000}.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, $$"""{"MoveCount": {{moves}}, {{header}} "Entities": [{{entities}}]}""");
        ContentFiles.AddFolder(PathOf("more"));
    }

    protected static void RunSeconds(double seconds) => RunFrames((int)Math.Round(seconds * 60));
}
