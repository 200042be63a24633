using Core.Boosters;
using Core.Gameplay;

namespace Game.Tests.Boosters;

public sealed class PayingTests : BoosterTest
{
    public static TheoryData<string> InLevel => ["BigBall", "Piercing", "InfiniteMoves", "FairyDust"];

    [Theory, MemberData(nameof(InLevel))]
    public void A_use_costs_one_booster_and_no_move_and_gives_the_cannon_back(string name)
    {
        PlayOnTable();
        var booster = Arm(name);
        Assert.Equal(Owned, BoosterManager.OwnedCount(booster));
        Use(booster);
        RunSeconds(7);
        Assert.Equal((Owned - 1, 3), (BoosterManager.OwnedCount(booster), Controller.MovesRemaining));
        Assert.Equal(1, Enumerable.Range(0, 5).Sum(Manager.UsedCount));
        AssertCannonIsBack();
    }

    [Theory, MemberData(nameof(InLevel))]
    public void What_is_called_off_replaced_or_left_armed_costs_nothing(string name)
    {
        PlayOnTable();
        var cancelled = new List<Booster>();
        Manager.Cancelled += cancelled.Add;
        var booster = Arm(name);
        Manager.Toggle(booster);
        RunSeconds(1);
        AssertCannonIsBack();

        Arm(name);
        var other = Arm(name == "BigBall" ? "Piercing" : "BigBall");
        Assert.Equal([booster, booster], cancelled);
        Assert.Equal((other, false), (Manager.Armed, Manager.EffectActive));

        Arm(name);
        Load(1);
        RunSeconds(1);
        Assert.All(Manager.Catalog, static each => Assert.Equal(Owned, BoosterManager.OwnedCount(each)));
        AssertCannonIsBack();
    }

    [Theory]
    [InlineData("BigBall", 0, 1)]
    [InlineData("Piercing", 0.1, 1)]
    [InlineData("InfiniteMoves", 0, 1)] // before the manager has seen the shot
    [InlineData("InfiniteMoves", 1, 1)]
    [InlineData("FairyDust", 0.2, 0)]   // casting
    [InlineData("FairyDust", 2.2, 1)]   // lifting
    public void A_restart_in_the_middle_leaves_it_paid_if_it_did_anything(string name, double seconds, int paid)
    {
        PlayOnTable();
        var booster = Arm(name);
        Use(booster);
        RunSeconds(seconds);
        Load(1);
        RunSeconds(1);
        Assert.Equal(Owned - paid, BoosterManager.OwnedCount(booster));
        Assert.Empty(Scenes.FindComponents<FairyDustLift>());
        AssertCannonIsBack();
    }

    [Theory, MemberData(nameof(InLevel))]
    public void A_change_of_stage_in_the_middle_leaves_it_paid_if_it_did_anything(string name)
    {
        PlayTwoStages();
        var booster = Arm(name);
        Use(booster);
        RunSeconds(0.2);
        Controller.CurrentStageRoot!.GetBelow<Obstacle>()!.FallOff();
        RunSeconds(6);
        // Endless Balls keep the rest of their time for the next shot.
        ShootAtTheSky();
        RunSeconds(5);
        Assert.Equal((2, 1), (Controller.CurrentStage, Controller.LevelObstaclesLeft));
        Assert.Equal(booster.IsSequence ? Owned : Owned - 1, BoosterManager.OwnedCount(booster));
        AssertCannonIsBack();
    }

    [Fact]
    public void Running_endless_balls_can_be_neither_called_off_nor_replaced()
    {
        PlayOnTable();
        Use(Arm("InfiniteMoves"));
        RunSeconds(0.5);
        Manager.Toggle(Named("InfiniteMoves"));
        Manager.Toggle(Named("BigBall"));
        Assert.Equal((true, null), (Manager.EffectActive, Manager.Armed));
    }

    [Fact]
    public void The_level_that_unlocks_a_booster_gives_one_free_use_in_each_attempt()
    {
        PlayOnTable();
        var booster = Named("BigBall");
        Controller.Level = booster.UnlockLevel;
        foreach (int left in new[] { Owned, Owned - 1 })
        {
            Use(Arm("BigBall"));
            RunSeconds(1.5);
            Assert.Equal(left, BoosterManager.OwnedCount(booster));
        }

        Load(1);
        Assert.True(Manager.IsFree(booster));
    }

    [Fact]
    public void A_free_use_stays_free_when_its_first_shot_wins_the_level()
    {
        PlayOnTable(Toy("Stone_2", 0, 0));
        var booster = Named("InfiniteMoves");
        Controller.Level = booster.UnlockLevel;
        Use(Arm("InfiniteMoves"));
        Toys.Single().FallOff();
        RunSeconds(1);
        Assert.Equal((booster.UnlockLevel + 1, Owned), (Controller.Level, BoosterManager.OwnedCount(booster)));
    }

    [Theory, MemberData(nameof(InLevel))]
    public void What_is_selected_while_the_stages_change_is_armed_for_the_next_one(string name)
    {
        PlayTwoStages();
        Controller.CurrentStageRoot!.GetBelow<Obstacle>()!.FallOff();
        RunSeconds(0.2);
        Manager.Select(Named(name));
        Assert.False(IsOn());
        RunSeconds(6);
        Assert.Equal((2, true), (Controller.CurrentStage, IsOn()));

        bool IsOn() => Manager.Armed == Named(name) || Manager.IsCancellable(Named(name));
    }

    [Fact]
    public void A_wand_with_nothing_to_lift_stays_armed_and_unpaid()
    {
        PlayOnTable(Toy("Stone_2", 0, 0), Toy("Tnt_2", 0, 1));
        var wand = Arm("FairyDust");
        Use(wand);
        Assert.Equal((wand, false, Owned), (Manager.Armed, Manager.SequenceRunning, BoosterManager.OwnedCount(wand)));
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void A_second_gameplay_scene_hands_its_wand_to_the_first_manager()
    {
        PlayOnTable();
        var first = Manager;
        PlayOnTable();
        Arm("FairyDust");
        Assert.Same(first, Assert.Single(Scenes.FindComponents<BoosterManager>()));
        Assert.True(first.FairyDustWand!.IsActive);
    }

    [Fact]
    public void The_warm_up_leaves_nothing_behind()
    {
        PlayOnTable();
        Manager.WarmUpAsync(Controller.GameplayCamera, Controller.Owner.Scene).Forget();
        Assert.True(Manager.WarmingUp && Manager.FairyDustWand!.IsActive);
        RunFrames(5);
        Assert.False(Manager.WarmingUp);
        Assert.Null(Scenes.FindObject("BoosterWarmup"));
        AssertCannonIsBack();
    }

    void PlayTwoStages()
    {
        Play(string.Join(", ", Enumerable.Range(1, 2).Select(static stage => $$"""
            {"Id": "Table_Rect", "Position": {"x": 0, "y": 3, "z": 0}, "Stage": {{stage}}},
            {"Id": "Box_2", "Position": {"x": 0, "y": 4, "z": 0}, "Stage": {{stage}}}
            """)));
        RunSeconds(3);
    }

    static Booster Arm(string name)
    {
        Manager.Toggle(Named(name));
        RunSeconds(0.7);
        return Named(name);
    }

    static void Use(Booster booster)
    {
        if (booster.IsSequence) Manager.ActivateSequenceAsync(booster).Forget();
        else ShootAtTheSky();
    }

    static void AssertCannonIsBack()
    {
        Assert.True(Cannon.CanShoot);
        Assert.Equal((null, false, CannonVariant.Normal), (Manager.Armed, Manager.EffectActive, Cannon.Model.Variants!.Current));
        Assert.False(Manager.FairyDustWand!.IsActive);
    }
}
