using Engine.Drawing;
using Engine.Maths;
using Foundation.Tests.Tweening;
using Foundation.Tweening;

namespace Toolbox.Tests.Tweening;

public sealed class TweenExtraTests : TweenTest
{
    [Fact]
    public void A_material_fades_one_of_its_values()
    {
        var property = new ShaderProperty("_Glow");
        var material = new Material();
        material.JTColor(Material.ColorValue, Color.Black, 2 * Frame, JTEase.Linear);
        material.JTFloat(property, 4, 2 * Frame, JTEase.Linear);
        RunFrames(1);
        Assert.Equal((new Color(0.5f, 0.5f, 0.5f), 2f),
            (material.Values.GetColor(Material.ColorValue), material.Values.GetFloat(property)));
    }

    [Fact]
    public void A_ticking_hand_turns_and_rests_until_it_is_off()
    {
        var hand = new SceneObject("Hand");
        hand.SetActive(false);
        var tick = hand.Add<RotateIndefinitelyTick>();
        (tick.Duration, tick.Interval) = (2 * Frame, 4 * Frame);
        hand.SetActive(true);
        RunFrames(4);
        Assert.Equal(90, hand.EulerAngles.Z, 0.1f);
        tick.Enabled = false;
        tick.Enabled = true;
        RunFrames(5); // the first loop would have turned it again by now
        Assert.Equal(180, hand.EulerAngles.Z, 0.1f);
        tick.Enabled = false;
        RunFrames(20);
        Assert.Equal(180, hand.EulerAngles.Z, 0.1f);
    }

    [Fact]
    public void Tweens_follow_each_other()
    {
        var tweens = TweenManager.Instance;
        var first = Start(0, 1, 1).SetDelay(0.5f);
        Assert.Equal(1.7f, tweens.GetDelay(first.ContinueWith(Start(0, 1, 1).SetDelay(0.2f))));
        Assert.Equal(3.5f, tweens.GetTotalDuration(first.Wait(2)));
        Assert.Equal(2, tweens.GetTotalDuration(default(TweenHandle).Wait(2)));
    }
}
