using System.Diagnostics;
using System.Text.Json.Nodes;
using Core.Gameplay;

namespace Game.Tests.Gameplay.Attempts;

/// <summary>A level from outside can give every setting of every entity any value.</summary>
public sealed class HostileValueTests : AttemptTest
{
    static readonly string[] s_values =
        ["1e30", "9999", "-9999", "0", "-1", "0.0001", """{"x":9999,"y":-9999,"z":0}""", """{"x":0,"y":0,"z":0}""", "[9999,0]", "null", "\"x\""];

    /// <summary>Settings that templates don't write, because what they belong to is off.</summary>
    static readonly string[] s_moreSettings =
    [
        """{"physicsMass":V}""", """{"physicsMass":1,"physicsColliderScale":V}""", """{"physicsMass":1,"physicsBounciness":V,"physicsDynamicFriction":V,"physicsStaticFriction":V}""",
        """{"physicsMass":1,"physicsLinearDamping":V,"physicsAngularDamping":V}""", """{"rotate":true,"rotSpeed":V}""", """{"rotate":true,"rotAxis":V}""",
        """{"moveX":{"min":V,"max":V,"speed":V}}""", """{"moveY":{"min":-3,"max":3,"speed":V},"easeTime":V,"startup":V}""", """{"travel":V,"travelDur":V}""", """{"a":V,"b":V,"extraLen":V}""",
    ];

    [Fact]
    public void No_value_can_break_or_stall_the_game()
    {
        Play("""{"Id": "Can_2", "Position": {"y": 20}}""");
        var faults = new List<string>();
        foreach (var template in Controller.EntityDatabase!.All.DistinctBy(static entity => entity.GetType()))
        {
            var own = new JsonObject();
            template.WriteCustomData(own);
            var settings = own.Select(static pair => $$"""{"{{pair.Key}}":V}""").Concat(s_moreSettings).Select(static custom => "\"Custom\": " + custom);
            foreach (string setting in settings.Append("\"Scale\": V"))
            {
                foreach (string value in s_values) Try(template.Owner.Name, setting.Replace("V", value), faults);
            }
        }

        Assert.Empty(faults);
    }

    void Try(string id, string setting, List<string> faults)
    {
        var watch = Stopwatch.StartNew();
        WriteLevel(1, $$$"""{"Id": "{{{id}}}", "Position": {"y": 5}, {{{setting}}} }, {"Id": "Can_2", "Position": {"y": 7.5}}""");
        LevelLoaderService.ClearCache();
        Controller.LoadLevelAsync(1).Forget();
        RunFrames(20);
        if (watch.Elapsed.TotalSeconds > 5) faults.Add($"{id} {setting} takes {watch.Elapsed.TotalSeconds:0} s");
        foreach (string problem in TakeProblems())
        {
            bool isRefusal = problem.Contains("has a setting that can't be") || problem.Contains("FALLBACK") || problem.Contains("There is no level for") || problem.Contains("doesn't fit");
            if (!isRefusal) faults.Add($"{id} {setting}: {problem}");
        }
    }
}
