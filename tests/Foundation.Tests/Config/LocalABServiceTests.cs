/*
 * Checks how LocalABService enrols an install in a test, remembers the drawn variant and writes
 * that variant's settings into Config. Test builds a test whose variants write their own name as
 * the value, so reading "level" or "first" tells which variant was applied. Start feeds such tests
 * to a new service and runs its OnCreate. Install builds and an earlier choice come from Config,
 * so they must be set before Start.
 */
using Engine.Objects;

namespace Foundation.Tests;

public sealed class LocalABServiceTests : StorageTest
{
    [Fact]
    public void An_install_draws_once_and_keeps_its_variant()
    {
        // Analytics must be listening before Start, since the enrolment event is sent during it.
        var events = AnalyticsTest.StartAnalytics();
        Start(Test("hard"));
        Assert.Equal(["ab_test_info"], events.Select(evt => evt.event_name));
        Assert.Equal("hard", Config.Get<string>("LocalAB_speed_Variant"));
        Assert.Equal("hard", Config.Get<string>("level"));
        Assert.Equal("hard", Config.Get<string>("first"));

        // The next build changes the values: ordinary settings follow it, initial ones stay.
        GlobalSave.SaveToDisk();
        StartAgain();
        var changed = Test("hard");
        // The values change but VariantName stays "hard", so the remembered choice still matches
        // and no new draw, and thus no new event, takes place.
        foreach (var entry in changed.Variants[0].ConfigSet) entry.Value = "changed";
        events = AnalyticsTest.StartAnalytics();
        Start(changed);

        Assert.Empty(events);
        Assert.Equal("changed", Config.Get<string>("level"));
        Assert.Equal("hard", Config.Get<string>("first"));
    }

    [Fact]
    public void An_older_install_stays_out()
    {
        Config.Set("InstallBuild", 10);
        var test = Test("hard");
        test.MinInstallBuild = 12;
        Start(test);
        Assert.False(Config.Exists("level"));

        // AbInstallBuild takes precedence over InstallBuild: 12 meets the minimum of 12, although
        // InstallBuild still says 10.
        Config.Set("AbInstallBuild", 12);
        Start(test);
        Assert.True(Config.Exists("level"));
    }

    [Fact]
    public void A_variant_that_is_gone_gives_way_to_the_first_and_a_broken_test_to_the_next()
    {
        Config.Set("LocalAB_speed_Variant", "gone");
        // The nameless test is reported and skipped without stopping the loop. In the next one
        // "gone" matches no variant, so the first, "easy", is used.
        Start(new LocalABTest { TestName = "" }, Test("easy", "hard"));
        Assert.Equal("easy", Config.Get<string>("level"));
        Assert.Equal(2, TakeProblems().Length);
    }

    [Theory]
    [InlineData(0, "a")]
    [InlineData(0.24f, "a")]
    [InlineData(0.26f, "b")]
    [InlineData(1, "b")]
    public void Variants_are_drawn_by_weight(float random, string variant)
    {
        var test = Test("a", "b");
        // The weights are then 1 and 3, so "a" owns the range up to 1 / 4 = 0.25 and "b" the rest.
        // A random value of exactly 1 must still land on the last variant.
        test.Variants[1].Weight = 3;
        Assert.Equal(variant, test.SelectVariant(random).VariantName);
    }

    [Fact]
    public void A_developer_can_choose_a_variant_and_is_told_how_it_came_about()
    {
        var events = AnalyticsTest.StartAnalytics();
        Config.Set("InstallBuild", 10);
        var test = Test("easy", "hard");
        test.MinInstallBuild = 12;
        var service = Start(test);
        Assert.Equal("NOT APPLIED — min build 12 > install 10 (legacy install): code defaults", service.DescribeTestState(test));

        // The override ignores the minimum build. It applies "level" but leaves out the
        // FirstOpenOnly setting "first", and sends no enrolment event.
        LocalABService.ApplyVariant(test, test.Variants[1], adminOverride: true);
        Assert.Equal(("hard", "hard", false),
            (Config.Get<string>("level"), service.GetSelectedVariant("speed"), Config.Exists("first")));
        Assert.Equal("ADMIN override via panel (device is min-build-excluded: install 10 < 12)", service.DescribeTestState(test));
        Assert.Empty(events);

        test = Test("easy");
        // A new name gives the test its own key for the remembered variant, so the choice made for
        // "speed" doesn't count and the install is enrolled afresh.
        test.TestName = "size";
        Assert.Equal("enrolled organically THIS session (install 10 >= min 0)", Start(test).DescribeTestState(test));
    }

    static LocalABTest Test(params string[] variants) => new()
    {
        TestName = "speed",
        Variants =
        [
            .. variants.Select(name => new LocalABVariant
            {
                VariantName = name,
                ConfigSet = [new() { Key = "level", Value = name }, new() { Key = "first", Value = name, FirstOpenOnly = true }],
            }),
        ],
    };

    static LocalABService Start(params LocalABTest[] tests)
    {
        var service = DataAsset.Create<LocalABService>();
        service.Tests.AddRange(tests);
        service.OnCreate();
        return service;
    }
}
