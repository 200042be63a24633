using Engine.Loop;
using Engine.Objects;

namespace Foundation.Tests.Services;

public sealed class ServiceLifeTests : StorageTest
{
    static readonly List<string> s_calls = [];

    public ServiceLifeTests() => s_calls.Clear();

    [Fact]
    public void Services_start_in_order_and_are_updated_from_the_seventh_frame_on()
    {
        StartLoader(new Late(), new Early(), new Broken());
        RunFrames(2);
        Assert.Empty(s_calls);
        RunFrames(1);
        Assert.Equal(["create Early", "create Late", "focus Late"], s_calls);
        Assert.Equal(["Exception in Broken.OnCreate() <- no"], TakeProblems());

        s_calls.Clear();
        RunFrames(2);
        Assert.False(Service.IsInitialized);
        RunFrames(1);
        Assert.True(Service.IsInitialized);
        Assert.Equal(["late update Late"], s_calls);
        RunFrames(1);
        Assert.Equal(["late update Late", "update Late", "late update Late"], s_calls);
    }

    [Fact]
    public void Services_of_equal_order_start_by_name()
    {
        StartLoader(new Zebra(), new Ant());
        RunFrames(3);
        Assert.Equal([typeof(Ant), typeof(Zebra)], ServiceLoader.Instance.Managers.Select(static service => service.GetType()));
    }

    [Fact]
    public void Quitting_cancels_the_token_and_reaches_every_service()
    {
        StartLoader(new Late());
        RunFrames(7);
        var quit = Service.AppQuitCancellationToken;
        var pause = Service.AppPauseCancellationToken;
        App.Shutdown();
        Assert.True(quit.IsCancellationRequested && pause.IsCancellationRequested && Service.AppIsQuitting);
        Assert.Equal("quit Late", s_calls[^1]);
    }

    [Fact]
    public void A_second_loader_gives_way()
    {
        StartLoader(new Late());
        var second = new SceneObject("second");
        second.Add<ServiceLoader>();
        RunFrames(1);
        Assert.True(second == null);
        Assert.Contains("already exists. Destroying duplicate.", Assert.Single(TakeProblems()));
    }

    static void StartLoader(params Service[] services)
    {
        var o = new SceneObject("services");
        o.SetActive(false);
        o.Add<ServiceLoader>().Managers.AddRange(services);
        o.SetActive(true);
    }

    sealed class Early : Service<Early>
    {
        public override int ExecutionOrder => -10;

        public override void OnCreate() => s_calls.Add("create Early");
    }

    sealed class Late : Service<Late>
    {
        public override int ExecutionOrder => 5;

        public override void OnCreate() => s_calls.Add("create " + Instance.TypeName);

        public override void OnUpdate() => s_calls.Add("update Late");

        public override void OnLateUpdate() => s_calls.Add("late update Late");

        public override void OnFocus(bool hasFocus)
        {
            if (hasFocus) s_calls.Add("focus Late");
        }

        public override void OnQuit() => s_calls.Add("quit Late");
    }

    sealed class Broken : Service<Broken>
    {
        public override void OnCreate() => throw new InvalidOperationException("no");
    }

    sealed class Ant : Service<Ant>;

    sealed class Zebra : Service<Zebra>;
}
