/*
 * Writes clip files, stages a player for them and checks what they do to the scene objects and to
 * the Puppet beside the player. The clip is written first because the staged player names it. Time
 * passes through direct calls of Advance, which lets a test choose the exact moment. Mistakes in
 * tracks are reported on staging already, before anything plays, and are collected with
 * TakeProblems.
 */
using System.Numerics;
using Engine.Animation;
using Engine.Maths;

namespace Engine.Tests.Animation;

public sealed class ClipTests : AnimationTest
{
    [Fact]
    public void A_clip_moves_every_kind_of_member_and_leaves_the_rest_alone()
    {
        WriteClip("Wave", """
            <Tracks>
              <Track field="position.y" curve="straight 0 0, 1 10"/>
              <Track target="Hand" field="rotation.z" curve="straight 0 0, 1 90"/>
              <Track target="Body/Hand" field="scale" curve="straight 0 1, 1 3"/>
              <Track target="Body" field="active" curve="steps 0 1, 0.4 0"/>
              <Track field="Puppet.spot.y" curve="2"/>
              <Track field="Puppet.tint.b" curve="straight 0 0, 1 1"/>
              <Track field="Puppet.order" curve="straight 0 0, 1 5"/>
              <Track field="Puppet.isAwake" curve="steps 0 0, 0.5 1"/>
            </Tracks>
            """);
        var player = Stage<ClipPlayer>("clip='Wave'");
        var (hero, hand) = (player.Owner, player.Owner.FindBelow("Hand")!);
        var puppet = PuppetOf(player);
        // X has no track in either vector, so these values must still be there after the clip has
        // written y.
        hero.LocalPosition = new Vector3(7, 0, 0);
        puppet.Spot = new Vector2(3, 0);

        player.Advance(0.5f);

        // Halfway, y is 0.5 * 10 = 5, the angle 45 and the scale 1 + 0.5 * 2 = 2. "Hand" and
        // "Body/Hand" lead to the same object.
        Assert.Equal(new Vector3(7, 5, 0), hero.LocalPosition);
        Assert.Equal(45, hand.LocalEulerAngles.Z, 3);
        Assert.Equal(new Vector3(2), hand.LocalScale);
        Assert.False(hero.Child(0).ActiveSelf);
        // The curve for the order gives 2.5, which an int member receives as 2. The step at 0.5
        // already counts at 0.5.
        Assert.Equal((new Vector2(3, 2), 2, true), (puppet.Spot, puppet.Order, puppet.IsAwake));
        Assert.Equal(new Color(1, 1, 0.5f), puppet.Tint);
    }

    [Theory]
    [InlineData("", 0.5f, "Land")]                                // the start belongs to the clip
    [InlineData("", 5f, "Land, Jump, Duck, Land")]                // and so does its end, once
    [InlineData("loops='true'", 0.9f, "Land, Jump")]
    [InlineData("loops='true'", 1.2f, "Land, Jump, Duck, Land, Land")] // across the loop's end
    public void Events_call_registered_methods_once(string attributes, float seconds, string heard)
    {
        // The events are out of order on purpose of the check: they must be heard by time, not by
        // their place in the file.
        WriteClip("Throw", """
            <Tracks><Track field="position.x" curve="0"/></Tracks>
            <Events>
              <Event time="1" method="Land"/>
              <Event time="0.6" method="Jump"/>
              <Event time="0" method="Land"/>
              <Event time="0.95" method="Duck"/>
              <Event time="0.1" method="NotCallable"/>
            </Events>
            """, attributes);
        var player = Stage<ClipPlayer>("clip='Throw' playsAutomatically='false'");
        player.Play();
        // The first call advances by 0 and so reaches the event at time 0; the others add 0.1
        // each. The extra 0.001 keeps rounding errors in the sum from dropping the last step.
        for (float played = 0; played <= seconds + 0.001f; played += 0.1f) player.Advance(played == 0 ? 0 : 0.1f);
        Assert.Equal(heard, string.Join(", ", PuppetOf(player).Heard));
    }

    [Theory]
    [InlineData("target='Foot' field='position'", "there is no object \"Foot\" below Hero.")]
    [InlineData("target='Hands' field='position'", "there is no object \"Hands\" below Hero; did you mean \"Hand\"?")]
    [InlineData("field='Text.color'", "Hero has no Text.")]
    [InlineData("field='Puppet.weight'", "Puppet has no \"weight\" that clips could change.")]
    [InlineData("field='Puppet.order.y'", "it has no such number.")]
    [InlineData("field='Puppet.face'", "it needs sprites.")]
    public void A_file_whose_animator_would_move_what_isnt_there_is_reported(string track, string mistake)
    {
        WriteClip("Wave", $"<Tracks><Track {track} curve='0'/></Tracks>");
        // The player never plays here, so the one problem must come from staging alone.
        Stage<ClipPlayer>("clip='Wave' playsAutomatically='false'");
        string problem = Assert.Single(TakeProblems());
        Assert.StartsWith("content/scenes/Test.xml(1): The clip Wave can't move ", problem);
        Assert.EndsWith(mistake, problem);
    }
}
