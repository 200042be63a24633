using Core.Options;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using Foundation.Tests;

namespace Game.Tests.Backend;

public sealed class OfflineTests : GameTest
{
    [Fact]
    public void Without_an_address_nothing_of_the_hub_client_is_loaded()
    {
        using var program = KilledProgram.Start(
            KilledProgram.Dotnet,
            ["exec", typeof(OnlineProgram).Assembly.Location, OnlineProgram.OfflineArgument, PathOf("other")]);
        var loaded = KilledProgram.ReadToEnd(program).Where(line => line.StartsWith("loaded: ")).ToList();
        Assert.Contains("loaded: Game", loaded);
        Assert.DoesNotContain(loaded, name => name.Contains("AspNetCore") || name.Contains("MessagePack"));
    }

    [Fact]
    public void The_journal_on_the_disk_is_never_older_than_the_save_whose_values_it_hides()
    {
        GrantLedger.Grant(1);
        KillAndStart();
        Assert.Equal((" 1", true), (GrantLedger.Text, GrantLedger.IsBalanced));
    }

    [Fact]
    public void Progress_from_before_the_cloud_save_is_taken_into_it()
    {
        GlobalSave.WriteString("obstacle_tutorial_seen_tnt", "1");
        GlobalSave.WriteString("no_progress", "1");
        GlobalSave.DeleteKey("~player_save_seed_v1");
        QuitAndStart();
        var save = PlayerSaveService.Instance;
        Assert.Equal((true, false), (save.KeyExists("obstacle_tutorial_seen_tnt"), save.KeyExists("no_progress")));
    }

    [Fact]
    public void Progress_that_is_written_without_the_cloud_save_is_an_error()
    {
        Config.Set("consecutive_fails", 2, ConfigFlags.Synced);
        Config.Set("consecutive_fails", 3);
        Assert.Contains("written without Sync", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void The_third_press_of_clear_save_leaves_a_new_player()
    {
        GrantLedger.Grant(1);
        DebugOptions.OnStartup();
        var button = DebugConsole.Rows.Single(static row => row.Name == "Clear_Save");
        for (int press = 0; press < 3; press++)
        {
            Assert.False(App.QuitRequested);
            button.Press!();
        }

        GrantLedger.Grant(2);
        QuitAndStart();
        Assert.Equal(("", true), (GrantLedger.Text, GrantLedger.IsBalanced));
    }
}
