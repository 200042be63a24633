/*
 * Runs the tween extensions for scene objects and interface components and compares the properties
 * with their expected end values. The constructor gives each test a fresh parent that is moved and
 * turned, so that world and local values of a child differ. Tweens start from the values present
 * at the call, and RunFrames then advances them. Later tests change properties while tweens are
 * running, to show which parts a tween leaves alone.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.UI;
using Foundation.Tweening;

namespace Foundation.Tests.Tweening;

public sealed class PropertyTweenTests : TweenTest
{
    readonly SceneObject m_parent;

    /// <summary>
    /// With a parent at the origin and without rotation, a tween that wrote local values instead of
    /// world values would go unnoticed.
    /// </summary>
    public PropertyTweenTests() =>
        m_parent = new SceneObject("Parent") { LocalPosition = new Vector3(10, 0, 0), LocalEulerAngles = new Vector3(0, 0, 20) };

    [Fact]
    public void Every_property_of_an_object_comes_to_its_end()
    {
        var followed = new SceneObject("Followed");
        Check(static o => o.Position, Vector3.One, static o => o.JTMove(Vector3.One, Frame, JTEase.Linear));
        Check(static o => o.Position, new Vector3(7, 2, 3), static o => o.JTMoveX(7, Frame, JTEase.Linear));
        Check(static o => o.Position, new Vector3(1, 7, 3), static o => o.JTMoveY(7, Frame, JTEase.Linear));
        // The By variants take a difference: (1, 2, 3) plus one on each axis gives (2, 3, 4). For
        // scale the difference is a factor, so 2 by 3 below ends at 6, not 5.
        Check(static o => o.Position, new Vector3(2, 3, 4), static o => o.JTMoveBy(Vector3.One, Frame, JTEase.Linear));
        Check(static o => o.Position, Vector3.Zero, o => o.JTMoveDynamic(followed, Frame, JTEase.OutElastic));
        Check(static o => o.LocalPosition, Vector3.One, static o => o.JTLocalMove(Vector3.One, Frame, JTEase.Linear));
        Check(static o => o.LocalScale, new Vector3(4),
            static o => o.JTScale(new Vector3(4), Frame, JTEase.Linear, JTInterpolation.Gerp));
        Check(static o => o.LocalScale, new Vector3(6), static o => o.JTScaleBy(new Vector3(3), Frame, JTEase.Linear));
        Check(static o => o.EulerAngles, new Vector3(0, 0, 90),
            static o => o.JTRotate(Angles.FromEuler(0, 0, 90), Frame, JTEase.Linear));
        Check(static o => o.EulerAngles, new Vector3(0, 0, 350),
            static o => o.JTEuler(new Vector3(0, 0, 350), Frame, JTEase.Linear));
        // The child has no rotation of its own and inherits 20 degrees from the parent, so adding
        // 30 in world space gives 50. The local variant below starts at 0 and ends at 30.
        Check(static o => o.EulerAngles, new Vector3(0, 0, 50),
            static o => o.JTEulerBy(new Vector3(0, 0, 30), Frame, JTEase.Linear));
        Check(static o => o.LocalEulerAngles, new Vector3(0, 0, 350),
            static o => o.JTLocalRotateEuler(new Vector3(0, 0, 350), Frame, JTEase.Linear));
        Check(static o => o.LocalEulerAngles, new Vector3(0, 0, 350),
            static o => o.JTLocalEuler(new Vector3(0, 0, 350), Frame, JTEase.Linear));
        Check(static o => o.LocalEulerAngles, new Vector3(0, 0, 30),
            static o => o.JTLocalEulerBy(new Vector3(0, 0, 30), Frame, JTEase.Linear));

        // Uses a new child for each property, so that no earlier tween affects the result.
        // Position is set in world space after the parent is attached, which makes (1, 2, 3) the
        // world start despite the parent's offset.
        void Check(Func<SceneObject, Vector3> read, Vector3 expected, Func<SceneObject, TweenHandle> start)
        {
            var o = new SceneObject("Child", m_parent) { Position = new Vector3(1, 2, 3), LocalScale = new Vector3(2) };
            start(o);
            RunFrames(1);
            Assert.True(Vector3.Distance(expected, read(o)) < 1e-3f, $"{read(o)} instead of {expected}");
        }
    }

    [Fact]
    public void The_interface_fades_and_grows()
    {
        var rect = m_parent.Add<Rect>();
        var image = m_parent.Add<Image>();
        var group = m_parent.Add<CanvasGroup>();
        rect.JTSizeDelta(new Vector2(50, 60), Frame, JTEase.Linear);
        rect.JTAnchoredPosY(5, Frame, JTEase.Linear);
        image.JTColor(Color.Black, Frame, JTEase.Linear);
        image.JTFillAmount(0.25f, Frame, JTEase.Linear);
        group.JTAlpha(0.5f, Frame, JTEase.Linear);
        // Set after the tweens were started: X must stay 3, because the Y tween writes nothing but
        // Y, while Y still ends at 5 rather than 4.
        rect.AnchoredPosition = new Vector2(3, 4);
        RunFrames(1);
        Assert.Equal((new Vector2(50, 60), new Vector2(3, 5)), (rect.SizeDelta, rect.AnchoredPosition));
        Assert.Equal((Color.Black, 0.25f, 0.5f), (image.Color, image.FillAmount, group.Alpha));
        // The colour is black by now, so taking alpha to 0 must leave exactly the clear colour,
        // with the other channels untouched.
        image.JTAlpha(0, Frame, JTEase.Linear);
        RunFrames(1);
        Assert.Equal(Color.Clear, image.Color);
    }

    /// <summary>
    /// The move adds 1 per frame: 1 after the first frame, 2 after the outside change, then three
    /// more steps give 5, while Y and Z keep the added 1. The scale factor goes from 1 to 2 to 3,
    /// so after the reset to 1 the second frame multiplies by 3 / 2 and leaves 1.5.
    /// </summary>
    [Fact]
    public void What_others_do_meanwhile_stays_where_a_property_is_moved_by_a_difference()
    {
        m_parent.LocalPosition = Vector3.Zero;
        m_parent.JTMoveBy(new Vector3(4, 0, 0), 4 * Frame, JTEase.Linear);
        m_parent.JTScaleBy(new Vector3(3), 2 * Frame, JTEase.Linear);
        RunFrames(1);
        m_parent.LocalPosition += Vector3.One;
        m_parent.LocalScale = Vector3.One;
        RunFrames(4);
        Assert.Equal(new Vector3(5, 1, 1), m_parent.LocalPosition);
        Assert.Equal(new Vector3(1.5f), m_parent.LocalScale);
    }

    [Fact]
    public void Nothing_starts_for_an_object_that_is_gone()
    {
        // The failure must come from the call that starts the tween, not from a later frame.
        m_parent.Destroy();
        Assert.Throws<ArgumentNullException>(() => m_parent.JTScale(Vector3.One, 1, JTEase.Linear));
    }
}
