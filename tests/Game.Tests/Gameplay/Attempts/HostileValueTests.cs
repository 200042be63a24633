using System.Text.Json.Nodes;
using Core.Gameplay;

namespace Game.Tests.Gameplay.Attempts;

/// <summary>A downloaded level can give any value to any setting of any entity.</summary>
public sealed class HostileValueTests : AttemptTest
{
    /// <summary>A level that allocates more would stall a slow machine.</summary>
    const int MaxMegabytes = 8;

    static readonly string[] s_values =
        ["1e30", "9999", "-9999", "0", "-1", "0.0001", """{"x":9999,"y":-9999,"z":0}""", """{"x":0,"y":0,"z":0}""", "[9999,0]",
            "null", "\"x\""];

    /// <summary>Settings that the templates leave out, because their feature is off there.</summary>
    static readonly string[] s_moreSettings =
    [
        """{"physicsMass":V}""", """{"physicsMass":1,"physicsColliderScale":V}""",
        """{"physicsMass":1,"physicsBounciness":V,"physicsDynamicFriction":V,"physicsStaticFriction":V}""",
        """{"physicsMass":1,"physicsLinearDamping":V,"physicsAngularDamping":V}""", """{"rotate":true,"rotSpeed":V}""",
        """{"rotate":true,"rotAxis":V}""",
        """{"moveX":{"min":V,"max":V,"speed":V}}""", """{"moveY":{"min":-3,"max":3,"speed":V},"easeTime":V,"startup":V}""",
        """{"travel":V,"travelDur":V}""", """{"a":V,"b":V,"extraLen":V}""",
    ];

    [Fact]
    public void No_value_can_break_or_stall_the_game()
    {
        Play("""{"Id": "Can_2", "Position": {"y": 20}}""");
        Controller.EntityDatabase!.WarmUpColliders();
        var faults = new List<string>();
        foreach (var template in Controller.EntityDatabase.All.DistinctBy(static entity => entity.GetType()))
        {
            var own = new JsonObject();
            template.WriteCustomData(own);
            var settings = own.Select(static pair => $$"""{"{{pair.Key}}":V}""").Concat(s_moreSettings)
                .Select(static custom => "\"Custom\": " + custom);
            foreach (string setting in settings.Append("\"Scale\": V"))
            {
                foreach (string value in s_values) Try(template.Owner.Name, setting.Replace("V", value), faults);
            }
        }

        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    [Theory]
    [InlineData("""{"Id": "TwoEndRope", "Position": {"y": 12}, "Custom": {"uid": "r", "aId": "r", "bId": "r"} }""")]
    [InlineData(
        """{"Id": "TwoEndRope", "Custom": {"uid": "r", "aId": "s"} }, {"Id": "TwoEndRope", "Custom": {"uid": "s", "bId": "r"} }""")]
    [InlineData(
        """{"Id": "Can_2", "Position": {"y": 12}, "Custom": {"uid": "c"} }, {"Id": "TwoEndRope", "Custom": {"aId": "c", "bId": "c"} }""")]
    public void Ropes_in_a_circle_harm_nothing_else(string ropes)
    {
        Play($$$"""{"Id": "Table_Rect", "Position": {"x": 9, "y": 3} }, {"Id": "Box_2", "Position": {"x": 9, "y": 4} }, {{{ropes}}}""");
        RunSeconds(1);
        Assert.Equal(AttemptState.Playing, Controller.State);
        Assert.Equal(4, Toys.Single(static toy => toy is Box).Owner.Position.Y, 0.05f);
        Assert.DoesNotContain(TakeProblems(), static line => line.Contains("Exception"));
    }

    void Try(string id, string setting, List<string> faults)
    {
        WriteLevel(1, $$$"""{"Id": "{{{id}}}", "Position": {"y": 5}, {{{setting}}} }, {"Id": "Can_2", "Position": {"y": 7.5}}""");
        long used = MegabytesToPlay();

        // The first level after a spare one, which takes the place of a refused one, may have to load its arena's music again.
        if (used > MaxMegabytes) used = MegabytesToPlay();
        if (used > MaxMegabytes) faults.Add($"{id} {setting} takes {used} MB");
        foreach (string problem in TakeProblems())
        {
            bool isRefusal = problem.Contains("that can't be") || problem.Contains("FALLBACK")
                || problem.Contains("There is no level for") || problem.Contains("doesn't fit");
            if (!isRefusal) faults.Add($"{id} {setting}: {problem}");
        }
    }

    long MegabytesToPlay()
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        LevelLoaderService.ClearCache();
        Controller.LoadLevelAsync(1).Forget();
        RunFrames(20);
        return (GC.GetAllocatedBytesForCurrentThread() - before) >> 20;
    }
}
