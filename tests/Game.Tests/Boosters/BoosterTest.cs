using System.Numerics;
using Core.Boosters;
using Core.Gameplay;
using Engine.Content;

namespace Game.Tests.Boosters;

/// <summary>Base of tests that use the shipped boosters on a table of toys. The player owns three of each.</summary>
public abstract class BoosterTest : AttemptTest
{
    protected const int Owned = 3;

    protected static BoosterManager Manager => BoosterManager.Instance!;

    protected static BallController Cannon => BallController.Instance!;

    protected static Booster Named(string name) => Assets.Load<Booster>("features/boosters/" + name);

    /// <summary>A toy of two cells in a column and row of the table's grid.</summary>
    protected static string Toy(string id, int column, int row) =>
        $$$"""{"Id": "{{{id}}}", "Position": {"x": {{{2 * column}}}, "y": {{{4 + 2 * row}}}, "z": 0}}""";

    protected static void ShootAtTheSky() => Assert.True(Cannon.LaunchCurrentBall(new Vector3(30, 30, 0)));

    /// <summary>Without toys: a stone that the wand can lift, and a charge that it leaves, so that the level goes on.</summary>
    protected void PlayOnTable(params string[] toys) => PlayOnDeepTable(5, toys);

    protected void PlayOnDeepTable(int depth, params string[] toys)
    {
        if (toys.Length == 0) toys = [Toy("Stone_2", -1, 0), Toy("Tnt_2", 1, 0)];
        string table = $$$"""{"Id": "Table_Rect", "Position": {"x": 0, "y": 3, "z": 0}, "Custom": {"w": 5, "d": {{{depth}}}}}""";
        Play(string.Join(", ", [table, .. toys]));
        Controller.Level = 50;
    }
}
