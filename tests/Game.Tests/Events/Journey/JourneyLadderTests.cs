using Core.LiveOps.Journey;
using Engine.Content;
using static Core.LiveOps.Journey.JourneyLadder.LadderSource;

namespace Game.Tests.Events;

public sealed class JourneyLadderTests : GameTest
{
    static JourneyBundleDto Shipped => Assets.Load<JourneyConfig>("features/journey/Ladder").Document;

    [Fact]
    public void The_shipped_ladder_is_sound_and_has_every_background()
    {
        List<string> findings = [];
        JourneyLadder.Validate(Shipped, findings, findings);
        Assert.Empty(findings);
        var backgrounds = MetaBackgroundService.Instance;
        Assert.Equal(
            backgrounds.Catalog.Metas.Select(entry => entry.Id),
            JourneyService.Instance.Milestones.Where(rung => rung.IsMeta).Select(rung => rung.MetaId));
        Assert.All(backgrounds.Catalog.Metas, entry => Assert.NotNull(backgrounds.LoadThumb(entry.Id)));
    }

    [Theory]
    [InlineData("", "the ladder is empty")]
    [InlineData("null", "milestone 0 is null")]
    [InlineData("{'l':1}", "milestone 0 has no id")]
    [InlineData("{'id':'a','l':1},{'id':'a','l':2}", "milestone 1 'a': duplicate id")]
    [InlineData("{'id':'a','l':-1}", "milestone 0 'a' unlocks at level -1 — must be 0 or more")]
    [InlineData("{'id':'a','l':5},{'id':'b','l':5}", "milestone 1 'b' shares unlock level 5")]
    [InlineData("{'id':'a','l':5},{'id':'b','l':4}", "milestone 1 'b' unlocks at level 4, below the previous rung's 5")]
    [InlineData("{'id':'a','k':2}", "milestone 0 'a' has unknown kind 2")]
    [InlineData("{'id':'a','k':1}", "milestone 0 'a' is a meta rung with no meta id")]
    [InlineData("{'id':'a','r':[{'t':0,'a':0}]}", "milestone 0 'a' reward 0 pays nothing (type 0, amount 0)")]
    [InlineData("{'id':'a','k':1,'m':'moon'}", "every rung names a background or reward type this build doesn't have")]
    public void A_faulty_document_gives_way_to_the_shipped_ladder(string rungs, string problem)
    {
        var ladder = Resolve($"'journey_feature_unlock_level':3,'journey_milestones':[{rungs}]");
        Assert.StartsWith(problem, Assert.Single(ladder.RejectionProblems));
        Assert.Equal((Asset, 12, 25), (ladder.Source, ladder.FeatureUnlockLevel, ladder.MilestoneCount));
    }

    [Fact]
    public void What_a_document_leaves_unset_comes_from_the_shipped_ladder()
    {
        var ladder = Resolve("'journey_silent_claim_max_level':-5,'journey_meta_prefetch_lead_levels':-3");
        Assert.Equal((Remote, 25, 12), (ladder.Source, ladder.MilestoneCount, ladder.FeatureUnlockLevel));
        Assert.Equal((-5, 0), (ladder.SilentClaimMaxLevel, ladder.MetaPrefetchLeadLevels));
    }

    [Fact]
    public void Rungs_of_a_newer_build_are_left_out_but_keep_their_numbers()
    {
        var ladder = Resolve("""
            'journey_milestones':[{'id':'a','l':0},{'id':'b','l':2,'r':[{'t':99,'a':1}]},{'id':'c','l':3,'k':1,'m':'moon'},
                {'id':'d','l':5,'k':1,'m':'meta_dunes'},{'id':'e','l':10}]
            """);
        Assert.Equal(["b", "c"], ladder.DroppedMilestoneIds);
        Assert.Equal(("3-310ffdba", 3, 1), (ladder.Fingerprint, ladder.SourceIndexOf(1), ladder.GetChapterNumber("meta_dunes")));
    }

    static JourneyLadder Resolve(string members) =>
        JourneyLadder.Resolve(JourneyBundle.ParseLenient($"{{{members}}}".Replace('\'', '"')), Shipped, id => id != "moon");
}
