using Core.LiveOps;
using Core.LiveOps.Journey;
using Core.LiveOps.PushTheTempo;
using Core.Shop.Data;

namespace Game.Tests.LiveOps;

public sealed class PrizeTests
{
    [Theory]
    [InlineData(GameResourceType.Coin, true)]
    [InlineData(GameResourceType.Life, true)]
    [InlineData(GameResourceType.DartToken, false)]
    [InlineData(GameResourceType.Lightning, false)]
    [InlineData(GameResourceType.Moves, false)]
    [InlineData((GameResourceType)99, false)]
    public void Every_document_refuses_what_would_be_lost_outside_its_own_event(GameResourceType type, bool isPrize)
    {
        List<string> problems = [], ladderProblems = [];
        LiveOpsRewardDtos.Validate([new(type, 1)], "step", problems, allowEmpty: false);
        JourneyLadder.Validate(
            new JourneyBundleDto { Milestones = [new() { Id = "a", Rewards = [new((int)type, 1)] }] }, ladderProblems, ladderProblems);
        Assert.Equal(
            (isPrize, isPrize, isPrize), (problems.Count == 0, ladderProblems.Count == 0, new PushTheTempoTileDto(type, 1).IsValid));
    }

    [Fact]
    public void The_list_may_pay_its_own_lightning()
    {
        List<string> problems = [];
        LiveOpsRewardDtos.Validate(
            [new(GameResourceType.Lightning, 5)], "task", problems, allowEmpty: false, own: GameResourceType.Lightning);
        Assert.Empty(problems);
    }
}
