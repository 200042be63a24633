using Engine.Loop;
using Engine.Objects;

namespace Foundation.Tests;

public class ConfigServicesTests : StorageTest
{
    [Fact]
    public void Shipped_defaults_stand_behind_saved_values()
    {
        Config.Set("lives", 2);
        var defaults = DataAsset.Create<ConfigDefaultsService>();
        defaults.Entries = [Entry("lives", "1"), Entry("", "lost"), Entry("ads", "1"), Entry("ads", "0")];
        defaults.OnCreate();

        Assert.Equal(2, Config.Get<int>("lives"));
        Assert.False(Config.Get("ads", true));
        Assert.Single(TakeProblems());
    }

    [Theory]
    [InlineData("a,branch=main,x=branch=b", "main")]
    [InlineData("a", "")]
    public void The_branch_is_one_of_the_build_parameters(string parameters, string branch)
    {
        var build = new BuildParameters { Parameters = [.. parameters.Split(',')] };
        Assert.Equal(branch, build.BranchName);
        build.BranchName = "dev";
        Assert.Equal(["a", "branch=dev"], build.Parameters);
    }

    [Fact]
    public void Changes_reach_the_disk_within_a_second()
    {
        var clock = new ManualTimeProvider(DateTimeOffset.UnixEpoch);
        Time.Provider = clock;
        var flush = DataAsset.Create<GlobalSaveFlushService>();
        GlobalSave.WriteInt("level", 3);

        clock.Advance(TimeSpan.FromSeconds(0.9));
        flush.OnLateUpdate();
        Assert.False(File.Exists(PathOf("saves/android/default.json")));
        clock.Advance(TimeSpan.FromSeconds(0.2));
        flush.OnLateUpdate();
        GlobalSave.CurrentFile.WaitForPendingSave();
        Assert.True(File.Exists(PathOf("saves/android/default.json")));
    }

    static ConfigEntry Entry(string key, string value) => new() { Key = key, Value = value };
}
