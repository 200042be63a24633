/*
 * Poses a small skeleton and measures where its hand ends up, first by advancing the player
 * directly and then by running frames. Show writes the figure, stages it and gives its slots
 * sprites; HandOf turns the corners of the first slot into one point. Both slots hang on the hand
 * bone, so that point is the same whichever slot comes first.
 */
using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.Maths;

namespace Engine.Tests.Animation;

public sealed class SkeletonTests : AnimationTest
{
    SkeletonPlayer Show(string attributes = "")
    {
        Write("Figure.xml", """
            <Skeleton>
              <Bones><Bone name="arm" position="10 0"/><Bone name="hand" parent="arm" position="0 5"/></Bones>
              <Slots><Slot name="hand"/><Slot name="glove" bone="hand" color="#FFFFFF"/></Slots>
              <Animations>
                <AnimationClip key="enter" length="1"><Tracks>
                  <Track target="arm" field="rotation" curve="straight 0 0, 1 -90"/>
                  <Track target="glove" field="order" curve="steps 0 0, 0.5 -2"/>
                  <Track target="glove" field="color.a" curve="straight 0 0, 1 1"/>
                </Tracks></AnimationClip>
                <AnimationClip key="idle" length="0.5"><Tracks><Track target="hand" field="position.x"
                  curve="straight 0 1, 0.5 2"/></Tracks></AnimationClip>
              </Animations>
            </Skeleton>
            """);
        var player = Stage<SkeletonPlayer>($"skeleton='Figure' {attributes}");
        // The figure's file names no sprites, so each slot gets one of 2 by 2, whose middle lies
        // on the bone.
        foreach (var slot in player.Figure.Slots) slot.Sprite = new Sprite("dot", new Texture("dot", 2, 2), new Area(0, 0, 2, 2));
        return player;
    }

    static Vector2 HandOf(SkeletonPlayer player)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        player.Figure.Slots[0].GetCorners(corners);
        // Opposite corners average to the middle however the slot is turned. Rounding removes the
        // small errors of the rotation, so tests can compare exactly.
        var middle = (corners[0] + corners[2]) / 2;
        return new Vector2(MathF.Round(middle.X, 3), MathF.Round(middle.Y, 3));
    }

    [Fact]
    public void Bones_carry_what_hangs_on_them_and_slots_change_colour_and_order()
    {
        var player = Show();
        Assert.Equal(new Vector2(10, 5), HandOf(player));
        player.Play("enter");
        player.Advance(1);
        // The arm's turn by -90 carries the hand's offset (0, 5) to (5, 0), which added to the arm
        // at (10, 0) gives (15, 0).
        Assert.Equal(new Vector2(15, 0), HandOf(player));
        Assert.Equal((-1, 0), (player.Figure.Slots[0].Depth, player.Figure.Slots[1].Depth));

        // The next one doesn't move the arm, which is back at rest at once.
        player.Play("idle");
        player.Advance(0);
        Assert.Equal(new Vector2(11, 5), HandOf(player));

        var graphic = player.Owner.Add<SkeletonGraphic>();
        // The hand is at (11, 5), and the first corner of its sprite lies 1 to the left and 1
        // below. Starting "enter" puts the hand back at x 10, so the corner must follow to 9.
        Assert.Equal(new Vector3(10, 4, 0), graphic.Quads.Vertices[0].Position);
        player.Play("enter");
        player.Advance(0);
        Assert.Equal(new Vector3(9, 4, 0), graphic.Quads.Vertices[0].Position);
    }

    [Fact]
    public void Animations_follow_each_other()
    {
        var player = Show("animation='idle'");
        player.Play("enter");
        player.Queue("idle", loops: true);
        // Five frames show "enter" at 0, 0.25, 0.5, 0.75 and 1. At 1 it ends and "idle" takes over
        // at its start, x 10 + 1.
        RunFrames(5, 0.25);
        Assert.Equal(11, HandOf(player).X);
        RunFrames(1, 0.25);
        Assert.Equal(11.5f, HandOf(player).X);

        // What follows an animation that ended long ago begins at once.
        player.Play("enter");
        RunFrames(20, 0.25);
        player.Queue("idle");
        RunFrames(1, 0.125);
        // This single frame already moves "idle" by 0.125, a quarter of its length, so the hand's
        // own x is 1.25.
        Assert.Equal(1.25f + 10, HandOf(player).X);
        player.Play("dance");
        Assert.Equal("Figure has no animation \"dance\".", Assert.Single(TakeProblems()));
    }
}
