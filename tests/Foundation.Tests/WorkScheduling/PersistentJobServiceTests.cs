using Foundation.WorkScheduling;

namespace Foundation.Tests.WorkScheduling;

public sealed class PersistentJobServiceTests : RuntimeTest
{
    static readonly List<string> s_runs = [];
    static Func<int, Exception?> s_outcome = static _ => null;
    static bool s_canRun;
    static int s_failingChecks;

    public PersistentJobServiceTests()
    {
        s_runs.Clear();
        s_canRun = true;
        s_failingChecks = 0;
        s_outcome = static _ => null;
        PersistentJobService.Register<Report>(nameof(Report));
    }

    [Fact]
    public void A_job_is_tried_again_through_restarts_until_it_is_done()
    {
        s_outcome = static run => run < 4 ? new IOException("offline") : null;
        Assert.Equal("order 7", Start<PersistentJobService>().AddJob(new Report { Item = "hat" }, "order 7"));
        Play(1);
        Assert.Equal(["hat"], s_runs);
        Play(2);
        Assert.Equal(2, s_runs.Count);

        Restart();
        PersistentJobService.Register<Report>(nameof(Report));
        var service = Start<PersistentJobService>();
        Play(2.5f);
        Assert.Equal((4, false), (s_runs.Count, service.JobExists("order 7")));
        Assert.Equal(3, TakeProblems().Length);

        Restart();
        Start<PersistentJobService>();
        Play(1);
        Assert.Equal(4, s_runs.Count);
    }

    [Fact]
    public void A_job_waits_until_it_can_run_and_gives_up_when_it_wants_to()
    {
        s_canRun = false;
        s_outcome = static _ => new AggregateException(
            new IOException("one"), new InvalidOperationException("two", new AbortJobException("refused")));
        var service = Start<PersistentJobService>();
        string key = service.AddJob(new Report())!;
        Play(5);
        Assert.Empty(s_runs);
        s_canRun = true;
        Play(1.5f);
        Assert.Equal((1, false), (s_runs.Count, service.JobExists(key)));
    }

    [Fact]
    public void A_job_whose_check_fails_is_asked_again()
    {
        s_failingChecks = 1;
        Start<PersistentJobService>().AddJob(new Report { Item = "hat" });
        Play(2.5f);
        Assert.Equal(["hat"], s_runs);
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void A_job_of_the_same_key_takes_the_place_of_the_first()
    {
        s_outcome = static run => run == 1 ? new IOException("offline") : null;
        var service = Start<PersistentJobService>();
        service.AddJob(new Report { Item = "old" }, "score");
        Play(1);
        service.AddJob(new Report { Item = "new" }, "score");
        Assert.Equal("new", ((Report)service.GetJob("score")!).Item);
        Play(5);
        Assert.Equal(["old", "new"], s_runs);
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void A_job_that_is_stored_with_the_full_name_of_its_class_runs()
    {
        string type = typeof(Report).AssemblyQualifiedName!;
        var handle = new JobHandle { Key = "a", JobType = type, JobJson = """{"Item":"hat"}""" };
        new LocalCache<JobHandle>("persistent_jobs").CreateOrUpdate(handle.Key, handle);
        Start<PersistentJobService>();
        Play(1);
        Assert.Equal(["hat"], s_runs);
    }

    [Fact]
    public void A_class_that_is_not_registered_is_never_created()
    {
        string stranger = typeof(FileInfo).AssemblyQualifiedName!;
        var cache = new LocalCache<JobHandle>("persistent_jobs");
        cache.CreateOrUpdate("a", new JobHandle { Key = "a", JobType = stranger, JobJson = "{}" });
        var service = Start<PersistentJobService>();
        Play(1);
        Assert.StartsWith("Type System.IO.FileInfo", Assert.Single(TakeProblems()));
        Assert.Equal((false, true), (service.JobExists("a"), cache.Exists("a")));

        Assert.Null(service.AddJob(new Stranger()));
        Assert.Contains("is not registered", Assert.Single(TakeProblems()));
    }

    class Report : IPersistentJob
    {
        public string Item { get; set; } = "";

        public void OnDeserialize() { }

        public bool CanRun() => s_failingChecks-- > 0 ? throw new InvalidOperationException("not loaded yet") : s_canRun;

        public async Promise RunAsync()
        {
            await Promise.NextFrame();
            s_runs.Add(Item);
            if (s_outcome(s_runs.Count) is { } failure) throw failure;
        }
    }

    sealed class Stranger : Report;
}
