namespace Driver.Tests;

/// <summary>A script that passes proves something only if every check can fail.</summary>
public sealed class FailureTests
{
    const string Faults = "start --scene faults; wait 0.2; ";

    /// <summary>The game can't read such a number, and logs an exception.</summary>
    const string Damage = "set max_lives many; start --scene faults; wait 0.5";

    [Theory]
    [InlineData("jump", "there is no command \"jump\"")]
    [InlineData("skip soon", "\"soon\" is not a span")]
    [InlineData("wait 1", "has not been started")]
    [InlineData("start --level foo/1", "There is no level foo/1")]
    [InlineData("start --data \"\"", "--data needs a value")]
    [InlineData("start --scene nowhere", "an error was logged")]
    [InlineData(Damage, "an exception was logged")]
    [InlineData(Damage + "; allow max_lives; kill", "an exception was logged")]
    [InlineData(Faults + "tap Covered", "Canvas/Covered is covered by Canvas/Lid")]
    [InlineData(Faults + "tap Disabled", "Canvas/Disabled is disabled")]
    [InlineData(Faults + "tap BadOutside", "is outside the window")]
    [InlineData(Faults + "until gone Lid 1", "not so after 1 seconds")]
    [InlineData(Faults + "expect player.coins 1025", "player.coins is 1000")]
    [InlineData(Faults + "expect player.gems none", "there is no \"gems\"")]
    [InlineData(Faults + "expect buttons Covered", "buttons is [")]
    [InlineData("start --level 1; lose 1", "the level isn't lost")]
    [InlineData("start; until screens DailyReward 0.2", "DailyRewardEventAutoShowAtStartSequence waits: ")]
    [InlineData("start --level 1; play 0.5", "the level isn't won")]
    [InlineData("set Int_CurrentLevel 9; start; watch; wait 1; set Int_CurrentLevel 3; wait 1", "fallen from level 9 to 3")]
    [InlineData("start --level 3; until level.state Playing 9; watch; set Int_RemainingMoves 0; wait 1", "goes on without balls")]
    public void A_script_fails_and_says_why(string script, string reason)
    {
        var run = DriverRun.Of(script);

        Assert.Contains(reason, run.Problems);
        Assert.False(run.HasPassed);
    }

    [Fact]
    public void A_random_player_who_fails_leaves_a_script_that_fails_again()
    {
        string[] steps = [];
        var run = DriverRun.Of(Faults + "wander 1 1", folder => steps = File.ReadAllLines($"{folder}/steps.txt"));

        Assert.Contains("steps.txt plays all of them again", run.Problems);
        Assert.Equal(["wait 0.2", "watch"], steps[3..5]);
        Assert.Equal("rest", steps[^1]);
    }

    [Fact]
    public void What_is_allowed_stays_so_over_a_restart() =>
        Assert.Equal(new DriverRun(true, ""), DriverRun.Of($"allow max_lives; {Damage}; stop; start --level 1; wait 0.5"));

    [Fact]
    public void A_failed_script_leaves_a_picture_and_its_recording_complete()
    {
        byte[] sound = [];
        bool hasPicture = false;
        DriverRun.Of(Faults + "record sound; wait 0.2; tap Covered", folder =>
        {
            sound = File.ReadAllBytes($"{folder}/sound.wav");
            hasPicture = File.Exists($"{folder}/failure.png");
        });

        Assert.True(hasPicture);
        Assert.Equal("RIFF"u8, sound.AsSpan(0, 4));
        Assert.Equal(sound.Length - 8, BitConverter.ToInt32(sound, 4));
    }

    [Fact]
    public void A_shot_finds_each_fault_on_the_screen_and_no_others()
    {
        string[] faults =
        [
            "BadWide runs out of its box", "BadHigh runs out of its box", "BadDots is cut", "BadWord is cut",
            "BadEdge is cut by the window's edge", "BadKey shows a raw key", "BadEntry shows a raw key",
            "BadKnownKey shows a raw key", "BadBlank shows a placeholder",
            "BadImage has no sprite", "BadOutside is outside the window", "BadNotch is outside the safe area",
        ];

        var run = DriverRun.Of(Faults + "notch 40 0; shot faults");

        Assert.False(run.HasPassed);
        Assert.All(faults, fault => Assert.Contains(fault, run.Problems));
        Assert.DoesNotContain("Good", run.Problems);
    }

    [Fact]
    public void A_place_that_a_motion_remembers_is_found_by_resizing_the_window()
    {
        var run = DriverRun.Of("start --scene resized; wait 0.4; shot places", look: "resized");

        Assert.Contains("Canvas/Bad/Button", run.Problems);
        Assert.DoesNotContain("Good", run.Problems);
    }
}
