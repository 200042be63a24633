using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Tweening;

namespace Foundation.Tests.Tweening;

public sealed class AnimationTests : TweenTest
{
    readonly SceneObject m_object;
    readonly LocalScaleAnimation m_scale;
    readonly CanvasGroupAlphaAnimation m_alpha;

    public AnimationTests()
    {
        m_object = new SceneObject("Popup");
        m_object.SetActive(false);
        m_scale = m_object.Add<LocalScaleAnimation>();
        (m_scale.Target, m_scale.InValue, m_scale.OutValue) = (m_object, Vector3.One, new Vector3(0.5f));
        (m_scale.InDuration, m_scale.OutDuration, m_scale.InEase) = (4 * Frame, 4 * Frame, JTEase.Linear);
        m_alpha = m_object.Add<CanvasGroupAlphaAnimation>();
        (m_alpha.Target, m_alpha.InValue, m_alpha.InDuration, m_alpha.OutDuration) =
            (m_object.Add<CanvasGroup>(), 1, 2 * Frame, 2 * Frame);
        Note(m_scale.OnInStarted, "in started");
        Note(m_scale.OnInCompleted, "in");
        Note(m_scale.OnOutStarted, "out started");
        Note(m_scale.OnOutCompleted, "out");
    }

    [Fact]
    public void An_animation_goes_from_where_it_is_to_the_wanted_state()
    {
        m_object.SetActive(true);
        m_object.LocalScale = new Vector3(0.2f);
        m_scale.AnimateIn();
        RunFrames(2);
        Assert.Equal(0.6f, m_object.LocalScale.X, 1e-4f);
        RunFrames(2);
        Assert.Equal(1, m_object.LocalScale.X);
        Assert.Equal(["in started", "in"], Notes);
    }

    [Fact]
    public void What_is_started_when_an_animation_is_replaced_gives_way_too()
    {
        m_object.SetActive(true);
        m_scale.AnimateIn();
        bool isStarted = false;
        m_scale.OnInCompleted.Add(() =>
        {
            if (isStarted) return;
            (isStarted, m_scale.InDuration) = (true, 20 * Frame);
            m_scale.AnimateIn();
        });
        m_scale.AnimateOut();
        RunFrames(30);
        Assert.Equal(0.5f, m_object.LocalScale.X);
    }

    [Fact]
    public void A_replaced_animation_counts_as_completed_first()
    {
        m_object.SetActive(true);
        m_scale.StartFromFixedState = true;
        m_scale.AnimateIn();
        Assert.Equal(0.5f, m_object.LocalScale.X);
        RunFrames(1);
        m_scale.AnimateOut();
        Assert.Equal(1, m_object.LocalScale.X);
        Assert.Equal(["in started", "in", "out started"], Notes);
        m_object.DestroyNow();
        Assert.Equal("out", Notes[^1]);
        Assert.Equal(4, Notes.Count);
    }

    [Fact]
    public void Without_time_the_state_is_there_at_once()
    {
        m_object.SetActive(true);
        m_scale.OutDuration = 0;
        m_scale.AnimateOut();
        Assert.Equal(0.5f, m_object.LocalScale.X);
        Assert.Equal(["out", "out started"], Notes);
    }

    [Fact]
    public void A_looping_animation_starts_by_itself_and_breathes()
    {
        m_object.LocalScale = new Vector3(0.6f);
        m_scale.Loop = true;
        m_object.SetActive(true);
        RunFrames(4);
        Assert.Equal(1, m_object.LocalScale.X);
        RunFrames(4);
        Assert.Equal(0.6f, m_object.LocalScale.X, 1e-4f);
        Assert.Equal(["in started"], Notes);
    }

    [Fact]
    public void An_animation_without_a_target_says_so()
    {
        m_object.SetActive(true);
        m_scale.Target = null;
        m_scale.AnimateIn();
        Assert.Equal("AnimateOut (LocalScaleAnimation) - Target is null", TakeProblem());
        Assert.Empty(Notes);
    }

    [Fact]
    public void A_group_is_done_with_its_longest_animation()
    {
        var group = StartGroup();
        Assert.Equal((0.5f, 0), (m_object.LocalScale.X, m_alpha.Target!.Alpha));
        group.AnimateIn();
        group.WaitAsync().ContinueWith(() => Notes.Add("waited"));
        RunFrames(3);
        Assert.Equal(["group in start"], Notes);
        RunFrames(2);
        Assert.Equal(["group in start", "group in", "message in", "waited"], Notes);
        Assert.Equal((1, 1), (m_object.LocalScale.X, m_alpha.Target.Alpha));
    }

    [Fact]
    public void A_group_that_turns_back_ends_the_way_in_first()
    {
        var group = StartGroup();
        group.AnimateIn();
        RunFrames(1);
        Notes.Clear();
        group.AnimateOut();
        Assert.Equal(["group in", "message in"], Notes);
        RunFrames(4);
        Assert.Equal(["group in", "message in", "group out"], Notes);
        group.AnimateIn();
        group.SetOut();
        Assert.Equal((0.5f, 0), (m_object.LocalScale.X, m_alpha.Target!.Alpha));
        RunFrames(1);
        Assert.Equal(0.5f, m_object.LocalScale.X);
    }

    [Fact]
    public void Children_rise_to_their_places_however_often_they_are_interrupted()
    {
        m_object.Add<Cascade>();
        var rects = new[] { 10f, 20 }.Select(y =>
        {
            var rect = new SceneObject("Child", m_object).Add<Rect>();
            rect.AnchoredPosition = new Vector2(0, y);
            return rect;
        }).ToArray();
        var group = m_object.Add<AnimationGroup>();
        m_object.SetActive(true);
        group.AnimateIn();
        RunFrames(1);
        Assert.Equal([-14, -4], rects.Select(static r => r.Owner.LocalPosition.Y));
        RunFrames(3);
        Assert.True(rects[0].Owner.LocalPosition.Y > rects[1].Owner.LocalPosition.Y - 10);
        group.AnimateIn();
        RunFrames(1);
        Assert.Equal([-14, -4], rects.Select(static r => r.Owner.LocalPosition.Y));

        // A layout, or a window that is resized.
        rects[0].AnchoredPosition = new Vector2(0, 40);
        RunFrames(15);
        Assert.Equal([40, 20], rects.Select(static r => r.Owner.LocalPosition.Y));
    }

    [Fact]
    public void A_control_breathes_while_it_can_be_used()
    {
        m_object.Add<Rect>();
        var button = m_object.Add<Button>();
        var idle = m_object.Add<IdleMotion>();
        (idle.Scale, idle.Lift, idle.Duration) = (1.5f, 10, 8 * Frame);
        m_object.SetActive(true);
        RunFrames(4);
        Assert.Equal((1.5f, 10), (m_object.LocalScale.X, m_object.LocalPosition.Y));
        button.Interactable = false;
        RunFrames(4);
        Assert.Equal((1, 0), (m_object.LocalScale.X, MathF.Round(m_object.LocalPosition.Y, 3)));
        RunFrames(5);
        Assert.Equal(1, m_object.LocalScale.X);
    }

    AnimationGroup StartGroup()
    {
        var group = m_object.Add<AnimationGroup>();
        var receiver = new SceneObject("Below", m_object).Add<Receiver>();
        m_scale.OnInStarted.RemoveAll();
        m_scale.OnInCompleted.RemoveAll();
        m_scale.OnOutStarted.RemoveAll();
        m_scale.OnOutCompleted.RemoveAll();
        m_object.SetActive(true);
        receiver.Notes = Notes;
        Note(group.OnInCompleted, "group in");
        Note(group.OnOutCompleted, "group out");
        return group;
    }

    void Note(AuthoredEvent e, string note) => e.Add(() => Notes.Add(note));

    sealed class Receiver : Component
    {
        public List<string> Notes { get; set; } = [];

        [Callable] void OnAnimationGroupInStart() => Notes.Add("group in start");

        [Callable] void OnAnimationGroupInCompleted() => Notes.Add("message in");
    }
}
