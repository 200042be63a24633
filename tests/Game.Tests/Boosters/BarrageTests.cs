/*
 * Covers the Barrage booster, which is chosen before a level and runs once while it begins. The
 * first tests arm it through BoosterManager, load a level on a table with toys and look at bombs,
 * cannon, stock and arming. The last ones call BarrageTargeting directly with points in a row, so
 * the choice of targets can be checked by numbers.
 */
using System.Numerics;
using Core.Boosters;
using Core.Economy;
using Core.Shop.Data;

namespace Game.Tests.Boosters;

public sealed class BarrageTests : BoosterTest
{
    static Booster Barrage => Named("Barrage");

    [Theory]
    [InlineData("paid", false, 50, true, Owned - 1)]
    [InlineData("free", false, 50, true, Owned)]
    [InlineData("paid", true, 50, true, Owned)]
    [InlineData("not", true, 50, true, Owned)]
    [InlineData("not", false, 50, false, Owned)]
    [InlineData("paid", false, 14, false, Owned)] // still locked
    public void What_was_chosen_runs_once_before_the_first_shot(string chosen, bool unlimited, int level, bool runs, int left)
    {
        PlayOnTable(Toy("Stone_2", -1, 0), Toy("Stone_2", 1, 0));
        Controller.Level = level;
        if (unlimited) GrantUnlimited();
        // With "not" nothing is armed, yet running unlimited time still brings the bombs. Only a
        // paid run without it takes one from the stock.
        BoosterManager.SetPreLevelArmed(Barrage, chosen != "not", free: chosen == "free");
        Load(1);
        // One bomb for each of the two toys, and the cannon stays blocked while they are at work.
        Assert.Equal((runs ? 2 : 0, !runs), (Scenes.FindComponents<BarrageBomb>().Count, Cannon.CanShoot));
        // Loading uses up the arming in each case, even at level 14, where nothing runs and
        // nothing is paid.
        Assert.Equal((left, false), (BoosterManager.OwnedCount(Barrage), BoosterManager.IsPreLevelArmed(Barrage)));
    }

    [Fact]
    public void Unlimited_time_that_ends_while_the_level_loads_still_covers_it()
    {
        PlayOnTable();
        GrantUnlimited();
        BoosterManager.AutoArmUnlimited(Barrage);
        // Records the running time at the start of the level, so stopping it on the next line no
        // longer matters for this level.
        BoosterManager.LatchPreLevelStart();
        PreLevelUnlimitedApplier.DebugStop(GameResourceType.BarrageUnlimited);
        Assert.Equal([Barrage], Manager.UnlimitedPreLevelBoosters(50));
        BoosterManager.DropExpiredAutoArm(Barrage);
        BoosterManager.ClearPreLevelArmed();
        // Clearing the arming ends that cover too, so the next level isn't planned with it.
        Assert.Empty(Manager.PlanPreLevelRuns(50));
    }

    [Fact]
    public void Bombs_move_the_toys_and_end_with_their_attempt()
    {
        PlayOnTable(Toy("Stone_2", -1, 0), Toy("Stone_2", 1, 0));
        BoosterManager.SetPreLevelArmed(Barrage, on: true, free: true);
        Load(1);
        // Loads again while the bombs of the first attempt are on their way. They must go with it,
        // so two seconds later the toys still stand at Z = 0.
        Load(1);
        RunSeconds(2);
        Assert.All(Toys, static toy => Assert.Equal(0, toy.Owner.Position.Z, 0.05));
        Assert.True(Cannon.CanShoot);

        BoosterManager.SetPreLevelArmed(Barrage, on: true, free: true);
        Load(1);
        RunSeconds(1.3);
        Assert.Empty(Scenes.FindComponents<BarrageBomb>());
        Assert.All(Toys, static toy => Assert.True(toy.Owner.Position.Z > 0.3f));
    }

    /// <summary>
    /// With points 0 to 4, three wanted and a spacing of 2, the middle point 2 comes first, then 0
    /// and 4.
    /// </summary>
    [Theory]
    [InlineData(new[] { 0f, 1, 2, 3, 4 }, 3, new[] { 2f, 0, 4 })]
    [InlineData(new[] { 0f, 0.5f, 1 }, 3, new[] { 0.5f, 0, 1 })] // nearer than wanted
    [InlineData(new[] { 1f, 1, 1 }, 2, new[] { 1f })]            // never the same point twice
    public void Targets_spread_from_the_middle(float[] places, int wanted, float[] chosen) =>
        Assert.Equal(chosen, BarrageTargeting.SelectSpread(Row(places), wanted, 2).Select(static point => point.X));

    /// <summary>
    /// An inset of 1 leaves 1, 2 and 3 of the five points. That suffices for three targets; for
    /// four it doesn't, so all five are kept.
    /// </summary>
    [Theory]
    [InlineData(3, 3)]
    [InlineData(4, 5)]
    public void Targets_keep_off_the_edges_while_enough_are_left(int wanted, int kept) =>
        Assert.Equal(kept, BarrageTargeting.ApplyEdgeInset(Row([0, 1, 2, 3, 4]), wanted, 1, 1, 1).Count);

    static List<BarrageTargeting.Candidate> Row(float[] places) =>
        [.. places.Select(static x => new BarrageTargeting.Candidate(new Vector3(x, 0, 0), Exploder: false))];

    static void GrantUnlimited() =>
        EconomyService.Instance.Grant(GameResourceType.BarrageUnlimited, 30, EconomyTransaction.For("test", PaymentMethod.Free));
}
