using System.Numerics;
using Engine.Animation;
using Engine.Objects;

namespace Engine.Tests.Animation;

public sealed class AnimatorTests : AnimationTest
{
    public AnimatorTests()
    {
        WriteWalk("Rest", 0);
        WriteWalk("Jump", 10);
        WriteWalk("Spin", 20, "loops='true'");
        Watcher.News.Clear();
    }

    static float X(Animator animator) => animator.Owner.LocalPosition.X;

    Animator Play(string controller, string attributes = "")
    {
        Write("Hero.xml", $"<AnimatorController {controller}</AnimatorController>");
        return Stage<Animator>($"controller='Hero' {attributes}");
    }

    Animator PlayThree(string transitions, string attributes = "") => Play($"""
        parameters="Jump: trigger, Spinning: bool, step: int, speed: float">
          <States><State name="Rest" clip="Rest"/><State name="Jump" clip="Jump"/><State name="Spin" clip="Spin"/></States>
          <Transitions>{transitions}</Transitions>
        """, attributes);

    [Fact]
    public void A_trigger_is_used_up_by_the_transition_it_opens()
    {
        var animator =
            PlayThree("""<Transition from="Rest" to="Jump" when="Jump"/><Transition from="Jump" to="Rest" exitTime="1"/>""");
        RunFrames(1, 0.25);
        Assert.Equal(0.25f, X(animator));

        animator.SetTrigger("Jump");
        animator.ResetTrigger("Jump");
        RunFrames(1, 0.25);
        Assert.Equal(0.5f, X(animator));

        animator.SetTrigger(Animator.HashOf("Jump"));
        RunFrames(1, 0.25);
        Assert.Equal(10, X(animator));
        RunFrames(2, 0.25);
        Assert.Equal((Animator.HashOf("Jump"), 0.5f), (animator.GetState().NameHash, animator.GetState().NormalizedTime));
        RunFrames(8, 0.25);
        Assert.Equal(Animator.HashOf("Rest"), animator.GetState().NameHash);
    }

    [Theory]
    [InlineData("Spinning", 0, false, false)]
    [InlineData("Spinning", 0, true, true)]
    [InlineData("not Spinning, step above 1", 2, false, true)]
    [InlineData("not Spinning, step above 1", 2, true, false)]
    [InlineData("not step is 0, step below 2", 2, false, false)]
    [InlineData("step is 2", 2, false, true)]
    public void Conditions_must_all_hold(string when, int step, bool spinning, bool opens)
    {
        var animator = PlayThree($"""<Transition to="Spin" when="{when}"/>""");
        animator.SetInteger("step", step);
        animator.SetBool("Spinning", spinning);
        animator.Advance(0);
        Assert.Equal(opens, animator.GetState().NameHash == Animator.HashOf("Spin"));

        // A bool parameter that stays true doesn't restart the state.
        animator.Advance(0.5f);
        if (opens) Assert.Equal(20.5f, X(animator));
    }

    [Fact]
    public void States_blend_and_what_a_state_leaves_alone_returns_to_rest()
    {
        WriteClip("Wave",
            """<Tracks><Track field="position.x" curve="10"/><Track target="Hand" field="position.y" curve="4"/></Tracks>""");
        var animator = Play("""
            parameters="Calm: trigger">
              <States><State name="Wave" clip="Wave"/><State name="Rest" clip="Rest" speed="0.5"/></States>
              <Transitions><Transition from="Wave" to="Rest" when="Calm" blend="1"/></Transitions>
            """);
        var hand = animator.Owner.FindBelow("Hand")!;
        animator.Advance(0);
        Assert.Equal((10, 4), (X(animator), hand.LocalPosition.Y));

        animator.SetTrigger("Calm");
        animator.Advance(0);
        animator.Advance(0.5f);
        Assert.Equal((5.125f, 2), (X(animator), hand.LocalPosition.Y));
        animator.Advance(0.5f);
        Assert.Equal((0.5f, 0), (X(animator), hand.LocalPosition.Y));

        animator.Play("Wave");
        animator.Advance(0);
        animator.WriteDefaults();
        Assert.Equal((0, 0), (X(animator), hand.LocalPosition.Y));
    }

    [Theory]
    [InlineData("", false, 0)]
    [InlineData("keepsStateOnDisable='true'", false, 0.75f)]
    [InlineData("", true, 0.75f)]     // only the animator itself was switched off
    public void Switching_off_and_on_starts_over_unless_kept(string attributes, bool onlyComponent, float expected)
    {
        var animator = PlayThree("", attributes);
        RunFrames(3, 0.25);
        Assert.Equal(0.75f, X(animator));
        if (onlyComponent) animator.Enabled = false;
        else animator.Owner.SetActive(false);
        RunFrames(2, 0.25);
        Assert.Equal(0.75f, X(animator));
        if (onlyComponent) animator.Enabled = true;
        else animator.Owner.SetActive(true);
        RunFrames(1, 0.25);
        Assert.Equal(expected, X(animator));
    }

    [Fact]
    public void Nobody_sees_an_object_before_its_first_pose()
    {
        WriteClip("Appear", """<Tracks><Track field="scale" curve="straight 0 0, 1 1"/></Tracks>""");
        var animator = Play("""><States><State name="Appear" clip="Appear"/></States>""", "writesDefaultsOnDisable='true'");
        animator.Owner.SetActive(false);
        Assert.Equal(Vector3.One, animator.Owner.LocalScale);

        // After the animators' update, as when a promise resumes.
        Engine.Loop.FrameLoop.Add(Engine.Loop.FrameStep.AfterLateUpdate, 0, Show);
        RunFrames(1);
        Engine.Loop.FrameLoop.Remove(Engine.Loop.FrameStep.AfterLateUpdate, Show);
        Assert.Equal(Vector3.Zero, animator.Owner.LocalScale);

        void Show() => animator.Owner.SetActive(true);
    }

    [Fact]
    public void States_tell_when_they_begin_and_end_and_their_clips_events_follow()
    {
        WriteClip("Step", """<Tracks><Track field="position.x" curve="1"/></Tracks><Events><Event method="Land"/></Events>""");
        var animator = Play("""
            parameters="Go: trigger">
              <States>
                <State name="Rest"><Behaviours><Watcher word="rest"/></Behaviours></State>
                <State name="Step" clip="Step"><Behaviours><Watcher word="step"/></Behaviours></State>
              </States>
              <Transitions><Transition from="Rest" to="Step" when="Go"/></Transitions>
            """);
        animator.SetTrigger("Go");
        RunFrames(2);
        Assert.Equal("+rest -rest +step", string.Join(' ', Watcher.News));
        Assert.Equal("Land", string.Join(' ', PuppetOf(animator).Heard));

        animator.Rebind();
        RunFrames(1);
        Assert.Equal("+rest -rest +step +rest", string.Join(' ', Watcher.News));
        Assert.Equal(0, X(animator));
    }

    [Theory]
    [InlineData("<Transition from='Rest' to='Hop' when='Jump'/>", "names the state \"Hop\", which isn't there.")]
    [InlineData(
        "<Transition from='Rest' to='Jump' when='Jum'/>", "waits for \"Jum\", which is no parameter; did you mean \"Jump\"?")]
    [InlineData("<Transition from='Rest' to='Jump' when='Jump above 2'/>",
        "waits for \"Jump above 2\"; expected \"Jump\" or \"not Jump\".")]
    [InlineData("<Transition from='Rest' to='Jump' when='step'/>",
        "waits for \"step\"; expected \"step above 2\", \"step below 2\" or \"step is 2\".")]
    [InlineData("<Transition from='Rest' to='Jump'/>", "needs a \"when\" or an \"exitTime\".")]
    public void Mistakes_in_a_controller_are_reported(string transition, string mistake)
    {
        PlayThree(transition);
        string problem = Assert.Single(TakeProblems());
        Assert.StartsWith("content/Hero.xml(1): The transition Rest to ", problem);
        Assert.EndsWith(mistake, problem);
    }

    [Fact]
    public void A_frame_of_playing_allocates_nothing()
    {
        WriteClip("Spin", """
            <Tracks><Track field="position" curve="0 0, 1 1"/><Track field="Puppet.tint" curve="0 0, 1 1"/>
              <Track target="Hand" field="rotation.z" curve="0 0, 1 9"/></Tracks>
            """, "loops='true'");
        PlayThree("""<Transition to="Spin" when="Spinning" blend="9"/>""").SetBool("Spinning", true);
        RunFrames(100);
        Assert.Equal(0, Allocations.Of(() => RunFrames(100)));
    }
}

sealed class Watcher : StateBehaviour
{
    public static List<string> News { get; } = [];

    [Authored] string m_word = "";

    public override void OnStateEnter(Animator animator, AnimatorState state) => News.Add("+" + m_word);

    public override void OnStateExit(Animator animator, AnimatorState state) => News.Add("-" + m_word);
}
