using Engine.Loop;
using Foundation.PlayerLoopCustomization;
using Foundation.Tests.Promises;

namespace Foundation.Tests.PlayerLoopCustomization;

public sealed class PlayerLoopUtilityTests : PromiseTest
{
    public override void Dispose()
    {
        PlayerLoopUtility.RemoveCustomLoopSystem(typeof(Anchor));
        PlayerLoopUtility.RemoveCustomLoopSystem(typeof(Neighbour));
        base.Dispose();
    }

    [Fact]
    public void Systems_stay_beside_the_first_of_a_name_until_their_type_is_removed()
    {
        PlayerLoopUtility.AddCustomLoopSystems(
            new(PlayerLoopInjectPoint.FrameEnd, typeof(Anchor), Note("end"), CustomLoopPriority.Critical),
            new(PlayerLoopInjectPoint.BeforeUpdate, typeof(Anchor), Note("anchor"), CustomLoopPriority.Normal));
        AddNeighbour(typeof(Anchor).FullName!, before: true, "before");
        AddNeighbour(typeof(Anchor).FullName!, before: false, "after");
        AddNeighbour("FrameEnd+Anchor", before: false, "after end");
        AddNeighbour(FrameLoop.LateUpdates, before: true, "late");
        AddNeighbour(nameof(FrameStep.LateUpdate), before: true, "step");
        AddNeighbour("Nowhere", before: true, "never");
        PlayerLoopUtility.AddCustomLoopSystem(
            Note("high"), PlayerLoopInjectPoint.BeforeUpdate, CustomLoopPriority.High, typeof(Anchor));
        RunFrames(1);
        Assert.Equal(["high", "before", "anchor", "after", "step", "late", "end", "after end"], Notes);

        Notes.Clear();
        PlayerLoopUtility.RemoveCustomLoopSystem(typeof(Neighbour));
        RunFrames(1);
        Assert.Equal(["high", "anchor", "end"], Notes);
    }

    Action Note(string text) => () => Notes.Add(text);

    void AddNeighbour(string target, bool before, string note) =>
        PlayerLoopUtility.AddCustomLoopSystemRelative(target, before, Note(note), typeof(Neighbour));

    sealed class Anchor;

    sealed class Neighbour;
}
