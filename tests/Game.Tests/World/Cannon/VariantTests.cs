using System.Numerics;
using Core.Gameplay;

namespace Game.Tests.World.Cannon;

public sealed class VariantTests : CannonTest
{
    CannonVariants Variants => Cannon.Model.Variants!;

    [Fact]
    public void One_cannon_sinks_and_the_next_one_rises()
    {
        Variants.Show(CannonVariant.Big);
        Assert.False(Cannon.CanShoot);
        RunFrames(6);
        Assert.Equal((true, false), (IsShown(CannonVariant.Normal), IsShown(CannonVariant.Big)));
        RunFrames(10);
        Assert.Equal((false, true), (IsShown(CannonVariant.Normal), IsShown(CannonVariant.Big)));
        RunFrames(20);
        Assert.Equal((true, 0f), (Cannon.CanShoot, Variants.ModelOf(CannonVariant.Big)!.LocalPosition.Y));
    }

    [Fact]
    public void A_rocket_leaves_as_it_lay_in_its_launcher()
    {
        Variants.Snap(CannonVariant.Piercing);
        Variants.TryGetPiercingRocketCentre(out var centre);
        var way = centre with { X = -8, Z = 16 };
        Cannon.Cannon!.Rotation = Cannon.CannonAimRotation(way, 0);
        RunFrames(1);
        var nose = Variants.ModelOf(CannonVariant.Piercing)!.Find("Rocket1")!.Up;
        Assert.Equal(way.X / way.Z, nose.X / nose.Z, 0.05f);
    }

    [Fact]
    public void A_cannon_wanted_back_on_its_way_out_returns()
    {
        Variants.Show(CannonVariant.Big);
        RunFrames(9);
        float sunk = Variants.ModelOf(CannonVariant.Normal)!.LocalPosition.Y;
        Variants.Show(CannonVariant.Normal);
        RunFrames(25);
        Assert.True(sunk < 0);
        Assert.Equal((false, 0f, true),
            (Variants.IsTransitioning, Variants.ModelOf(CannonVariant.Normal)!.LocalPosition.Y, IsShown(CannonVariant.Normal)));
        Assert.False(IsShown(CannonVariant.Big));
    }

    [Theory]
    [InlineData(CannonVariant.Piercing, false)]     // shows its rocket instead
    [InlineData(CannonVariant.None, false)]
    [InlineData(CannonVariant.Infinity, true)]
    public void The_loaded_ball_is_hidden_where_it_would_be_wrong(CannonVariant variant, bool isShown)
    {
        Variants.Snap(variant);
        RunFrames(1);
        Assert.Equal(isShown, Cannon.LoadedBall!.ActiveSelf);
    }

    [Theory]
    [InlineData(CannonVariant.Big)]
    [InlineData(CannonVariant.Infinity)]
    public void Whatever_cannon_is_shown_a_ball_starts_at_the_same_place(CannonVariant variant)
    {
        var high = new Vector3(3, 14, 0);
        ShootAt(new Vector3(-3, 3, 0));
        Variants.Show(variant);
        RunFrames(40);
        var start = ShootAt(high).Position;
        Variants.Show(CannonVariant.Normal);
        RunFrames(40);
        Assert.InRange(Vector3.Distance(ShootAt(high).Position, start), 0, 0.1f);
    }

    [Fact]
    public void A_delayed_cannon_comes_later_unless_another_one_is_chosen()
    {
        Cannon.Model.SetCannonVariantDelayed(CannonVariant.Big, 0.5f);
        Assert.Equal((true, false), (Cannon.Model.CannonSwapPending, Cannon.CanShoot));
        RunFrames(35);
        Assert.Equal(CannonVariant.Big, Variants.Current);
        Cannon.Model.SetCannonVariantDelayed(CannonVariant.Infinity, 0.5f);
        Cannon.Model.SetCannonVariant(CannonVariant.Normal);
        RunFrames(60);
        Assert.Equal(CannonVariant.Normal, Variants.Current);
    }

    bool IsShown(CannonVariant variant) => Variants.ModelOf(variant)!.IsActive;
}
