using System.Collections;
using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Layout;

namespace Engine.Tests.Objects;

public sealed class LifeTests : EngineTest
{
    static readonly List<string> s_calls = [];

    public LifeTests() => s_calls.Clear();

    [Fact]
    public void A_component_lives_in_order()
    {
        var o = new SceneObject("toy");
        o.SetActive(false);
        var probe = o.Add<Probe>();
        Assert.Empty(s_calls);

        o.SetActive(true);
        Assert.Equal(["create", "enable"], s_calls);

        RunFrames(1);
        probe.Enabled = false;
        probe.Enabled = true;
        o.Destroy();
        RunFrames(1);
        Assert.Equal(["create", "enable", "start", "update", "late", "disable", "enable", "disable", "destroy"], s_calls);
    }

    [Theory]
    [InlineData("abcd", "")]
    [InlineData("bd", "ac")]
    public void A_loop_over_children_may_destroy_them(string destroyed, string left)
    {
        var parent = new SceneObject("parent");
        foreach (char name in "abcd") _ = new SceneObject(name.ToString(), parent);
        string seen = "";
        foreach (var child in parent.Children)
        {
            seen += child.Name;
            if (destroyed.Contains(child.Name)) child.Destroy();
        }

        Assert.Equal(("abcd", left), (seen, string.Concat(parent.Children.ToArray().Select(static child => child.Name))));
    }

    [Fact]
    public void A_destroyed_object_is_missing_at_once_and_refuses_writes_after_the_frame()
    {
        var parent = new SceneObject("parent");
        var child = new SceneObject("child", parent);
        var (probe, layout, collider) = (child.Add<Probe>(), child.Add<HorizontalLayout>(), child.Add<BoxCollider>());

        child.Destroy();
        Assert.True(child == null && probe == null);
        Assert.False(ReferenceEquals(child, null));
        Assert.Equal(0, parent.ChildCount);
        child.LocalPosition = Vector3.One;

        RunFrames(1);
        Assert.Throws<DestroyedObjectException>(() => child.LocalPosition = Vector3.Zero);
        Assert.Throws<DestroyedObjectException>(() => layout.Spacing = 1);
        Assert.Throws<DestroyedObjectException>(() => collider.Size = Vector3.Zero);
        Assert.Equal("destroy", s_calls[^1]);
    }

    [Fact]
    public void A_destroyed_object_takes_no_new_place_in_the_tree()
    {
        var (parent, other) = (new SceneObject("parent"), new SceneObject("other"));
        var children = Enumerable.Range(0, 4).Select(_ => new SceneObject("child", parent)).ToArray();
        foreach (var child in children) child.Destroy();
        children[0].SiblingIndex = 0;
        children[1].SetParent(other);
        children[2].SetParent(null);
        Scenes.KeepAcrossLoads(children[3]);
        RunFrames(1);
        Assert.Equal((0, 0), (parent.ChildCount, other.ChildCount));
        Assert.Null(Scenes.FindObject("child"));
    }

    [Fact]
    public void What_is_made_below_a_destroyed_object_goes_with_the_frame()
    {
        var (parent, template) = (new SceneObject("parent"), SceneObject.CreateTemplate("copy"));
        template.Add<Probe>();
        parent.Destroy();
        var (made, copy) = (new SceneObject("made", parent), template.Clone(parent));
        Assert.True(made.Add<Probe>() != null && copy.Get<Probe>() != null);
        RunFrames(1);
        Assert.True(made == null && copy == null);
    }

    [Fact]
    public void Everything_below_a_destroyed_object_ends_with_it()
    {
        var parent = new SceneObject("parent");
        for (int i = 0; i < 3; i++) new SceneObject("child", parent).Add<Probe>();
        s_calls.Clear();
        parent.Destroy();
        RunFrames(1);
        Assert.Equal(3, s_calls.Count(static c => c == "disable"));
        Assert.Equal(3, s_calls.Count(static c => c == "destroy"));
    }

    [Fact]
    public void A_failing_callback_is_named_and_stops_nobody()
    {
        new SceneObject("bad").Add<Thrower>();
        new SceneObject("good").Add<Probe>();
        RunFrames(1);
        Assert.Contains("update", s_calls);
        Assert.Equal(["Exception in Thrower.OnUpdate() <- broken"], TakeProblems());
    }

    [Fact]
    public void Classes_of_a_lower_order_run_first_whatever_their_age()
    {
        var o = new SceneObject("o");
        o.Add<Probe>();
        o.Add<EarlyProbe>();
        RunFrames(1);
        Assert.True(s_calls.IndexOf("early update") < s_calls.IndexOf("update"));
    }

    [Fact]
    public void A_routine_steps_at_once_nests_and_dies_with_its_object()
    {
        var log = new List<int>();
        var probe = new SceneObject("o").Add<Probe>();
        IEnumerator Inner()
        {
            log.Add(2);
            yield return null;
            log.Add(3);
        }

        IEnumerator Outer()
        {
            log.Add(1);
            yield return Inner();
            log.Add(4);
            yield return Wait.Seconds(0.1f);
            log.Add(5);
        }

        probe.StartRoutine(Outer());
        Assert.Equal([1, 2], log);
        RunFrames(1);
        Assert.Equal([1, 2, 3, 4], log);
        probe.Owner.SetActive(false);
        RunFrames(30);
        Assert.Equal([1, 2, 3, 4], log);
    }

    [Fact]
    public void A_routine_that_switches_its_object_off_ends_with_that_step()
    {
        var probe = new SceneObject("o").Add<Probe>();
        bool wentOn = false;
        probe.StartRoutine(Steps());
        probe.Owner.SetActive(true);
        RunFrames(3);
        Assert.False(wentOn);

        IEnumerator Steps()
        {
            probe.Owner.SetActive(false);
            yield return null;
            wentOn = true;
        }
    }

    [Fact]
    public void A_destroyed_component_runs_no_routine()
    {
        var component = new SceneObject("o").Add<LateStarter>();
        component.DestroyNow();
        component.OnDestroy();
        RunFrames(3);
        Assert.Equal(0, component.Steps);
        Assert.Equal([" (LateStarter) is destroyed and can't start a routine."], TakeProblems());
    }

    [Fact]
    public void A_wait_that_fails_ends_only_its_own_routine()
    {
        bool wentOn = false;
        Routines.Start(Broken());
        Routines.Start(Sound());
        RunFrames(3);
        Assert.True(wentOn);
        Assert.Equal(["Exception in a routine of nobody <- broken"], TakeProblems());

        IEnumerator Broken()
        {
            yield return Wait.For(static () => throw new InvalidOperationException("broken"));
        }

        IEnumerator Sound()
        {
            yield return null;
            wentOn = true;
        }
    }

    [Fact]
    public void Reparenting_can_keep_the_place_in_the_world()
    {
        var parent = new SceneObject("parent") { LocalPosition = new Vector3(3, 0, 0), LocalScale = new Vector3(2) };
        parent.LocalEulerAngles = new Vector3(0, 90, 0);
        var child = new SceneObject("child") { LocalPosition = new Vector3(1, 2, 3), LocalEulerAngles = new Vector3(10, 20, 30) };

        child.SetParent(parent);
        Assert.True(Vector3.Distance(new Vector3(1, 2, 3), child.Position) < 1e-4f);
        Assert.True(Vector3.Distance(new Vector3(10, 20, 30), child.EulerAngles) < 1e-2f);
        Assert.True(Vector3.Distance(Vector3.One, child.LossyScale) < 1e-4f);

        parent.LocalPosition = default;
        Assert.True(Vector3.Distance(new Vector3(-2, 2, 3), child.Position) < 1e-4f);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(30, 200, 350)]
    [InlineData(271, 15, 0)]
    public void Euler_angles_survive_the_way_through_a_rotation(float x, float y, float z)
    {
        var back = Angles.ToEuler(Angles.FromEuler(x, y, z));
        Assert.True(Quaternion.Dot(Angles.FromEuler(back), Angles.FromEuler(x, y, z)) is > 0.9999f or < -0.9999f);
        Assert.True(Vector3.Distance(new Vector3(x, y, z), back) < 0.05f);
    }

    sealed class LateStarter : Component
    {
        public int Steps { get; private set; }

        public override void OnDestroy() => StartRoutine(Count());

        IEnumerator Count()
        {
            for (; ; Steps++) yield return null;
        }
    }

    class Probe : Component
    {
        public override void OnCreate() => s_calls.Add("create");

        public override void OnEnable() => s_calls.Add("enable");

        public override void OnStart() => s_calls.Add("start");

        public override void OnUpdate() => s_calls.Add("update");

        public override void OnLateUpdate() => s_calls.Add("late");

        public override void OnDisable() => s_calls.Add("disable");

        public override void OnDestroy() => s_calls.Add("destroy");
    }

    [ExecutionOrder(-5)]
    sealed class EarlyProbe : Component
    {
        public override void OnUpdate() => s_calls.Add("early update");
    }

    sealed class Thrower : Component
    {
        public override void OnUpdate() => throw new InvalidOperationException("broken");
    }
}
