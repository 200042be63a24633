using DorvoBrumo.Ads;

namespace Game.Tests.Ads;

public sealed class ScriptSourceTests : GameTest
{
    [Fact]
    public void A_script_of_the_server_that_fails_in_run_after_run_is_given_up_until_it_changes()
    {
        Assert.Equal([true, true, true, false, false], Enumerable.Range(0, 5).Select(static _ => IsTried("throw('bad')")));
        Assert.True(IsTried("throw('worse')"));
    }

    /// <summary>Whether a new run of the game tries the script, before it takes the built-in one.</summary>
    static bool IsTried(string script)
    {
        List<Exception> failures = [];
        var runtime = new LaunchScopedJsRuntime(
            "test", $$"""{"body": "{{script}}"}""", "var CONTRACT = 1;", null, "CONTRACT", 1, [], logException: failures.Add);
        Assert.Equal((true, "baked"), (runtime.EnsureLoaded(), runtime.Origin));
        return failures.Count > 0;
    }
}
