using System.Numerics;
using Core.LiveOps.TowerTrap;
using Engine.Content;

namespace Game.Tests.Events;

public sealed class TowerTrapViewTests : GameTest
{
    static readonly TowerTrapTowerLayout s_layout = new(StartY: 3, 11.92f, 4.75f, TopGap: 7.8f, TopHeight: 16.42f, true);

    [Theory]
    [InlineData(7, 59.89f)]
    [InlineData(2, 36.14f)]
    [InlineData(1, 27.22f)]
    [InlineData(-1, 27.22f)]
    public void The_tower_grows_by_a_platform_for_each_win_but_the_last(int wins, float height) =>
        Assert.Equal(height, s_layout.ArtHeight(wins), tolerance: 0.001f);

    [Theory]
    [InlineData(11.92f, 4.75f, 6)]   // the last stands just at the end
    [InlineData(11.92f, 0, 1)]
    [InlineData(36, 4.75f, 0)]
    public void A_row_of_decorations_ends_with_the_platforms(float startY, float spacing, int count)
    {
        var row = new TowerTrapTowerRepeat { Templates = [new("Floor")], StartY = startY, Spacing = spacing, UntilOffset = -7.8f };
        Assert.Equal(count, row.Copies(s_layout, 7).Count());
    }

    [Theory]
    [InlineData(2, 0.1f)]
    [InlineData(10, 0.225f)]   // top speed after 8
    public void A_fall_speeds_up_to_its_limit(float distance, float seconds)
    {
        Assert.Equal(seconds, TowerTrapAvatarView.FallTime(distance, 400, 80), tolerance: 0.0001f);
        Assert.Equal(distance, TowerTrapAvatarView.FallDistance(seconds, 400, 80), tolerance: 0.001f);
    }

    [Theory]
    [InlineData(false, 3, 4)]
    [InlineData(true, 4, 3)]
    public void Spots_sink_with_a_breaking_ledge_the_outer_ones_most(bool isMirrored, int outer, int inner)
    {
        var ledge = Assets.Load<SceneObject>("features/tower-trap/Ledge").Clone().Get<TowerTrapStation>()!;
        ledge.SetMirrored(isMirrored);
        var (outerRest, innerRest) = (ledge.Spot(outer).LocalPosition, ledge.Spot(inner).LocalPosition);

        Assert.True(ledge.Shake());
        ledge.BeginSway();
        RunFrames(4);
        Assert.InRange(Vector3.Distance(outerRest, ledge.Spot(outer).LocalPosition), 0.5f, 10);

        Assert.True(ledge.Break());
        ledge.FollowUpAndDownOnly();
        float x = ledge.Spot(outer).LocalPosition.X;
        RunFrames(12);
        Assert.Equal((true, x), (ledge.HasGivenWay, ledge.Spot(outer).LocalPosition.X));
        Assert.True(ledge.Spot(outer).LocalPosition.Y < ledge.Spot(inner).LocalPosition.Y - 20);

        ledge.EndSway();
        Assert.Equal((outerRest, innerRest), (ledge.Spot(outer).LocalPosition, ledge.Spot(inner).LocalPosition));
    }
}
