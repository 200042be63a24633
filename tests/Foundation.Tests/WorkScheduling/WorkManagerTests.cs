using Foundation.WorkScheduling;

namespace Foundation.Tests.WorkScheduling;

public sealed class WorkManagerTests : RuntimeTest
{
    readonly WorkManager m_manager = Start<WorkManager>();
    readonly List<int> m_runs = [];
    float m_seconds;

    [Fact]
    public void Failing_work_runs_again_after_longer_and_longer_waits()
    {
        m_manager.Enqueue(new Work(() => Fail()).SetName("Login").SetRetryPolicy(RetryPolicy.Default));
        Pass(200);
        Assert.Equal([0, 5, 15, 30, 50, 75, 105, 135, 165, 195], m_runs);
        Assert.All(TakeProblems(), static p => Assert.Equal("WorkManager.ExecuteWorkInternal failed <- no", p));
    }

    [Fact]
    public void Exponential_waits_double_until_the_runs_are_used_up()
    {
        var policy = new RetryPolicy
        {
            BackoffType = RetryBackoffType.Exponential,
            BackoffInterval = 2,
            MaxRetries = 5
        };
        m_manager.Enqueue(new Work(_ => Run(WorkStatus.Retry)).SetRetryPolicy(policy));
        Pass(100);
        Assert.Equal([0, 2, 6, 14, 30], m_runs);
    }

    [Fact]
    public void Pending_work_ends_when_it_reports_or_is_dropped_when_it_does_not()
    {
        int completed = 0;
        var reported = m_manager.Enqueue(new Work(_ => Run(WorkStatus.Pending)).AddCompleteCallback(() => completed++));
        m_manager.Enqueue(new Work(_ => Run(WorkStatus.Pending)).SetName("Lost").AddCompleteCallback(() => completed++));
        m_manager.Enqueue(new Work(work =>
        {
            m_manager.UpdateWorkStatus(work, WorkStatus.Success);
            return WorkStatus.Pending;
        }).AddCompleteCallback(() => completed++));
        Pass(1);
        Assert.Equal(1, completed);
        m_manager.UpdateWorkStatus(reported, WorkStatus.Success);
        Pass(40);
        Assert.Equal((2, 2), (completed, m_runs.Count));
        Assert.EndsWith("Pending work Lost timed out after 30 seconds.", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void Repeated_work_rests_between_its_runs_and_unique_work_is_taken_once()
    {
        var work = new Work(() => Run(WorkStatus.Success)) { RepeatPolicy = new RepeatPolicy(TimeSpan.FromSeconds(3), 3) };
        Assert.Same(work, m_manager.Enqueue(work.SetName("Ping").SetUnique(), TimeSpan.FromSeconds(1)));
        Assert.Same(work, m_manager.Enqueue(new Work(() => Fail()).SetName("Ping").SetUnique()));
        Pass(20);
        Assert.Equal([1, 4, 7], m_runs);
    }

    WorkStatus Run(WorkStatus result)
    {
        m_runs.Add((int)MathF.Round(m_seconds));
        return result;
    }

    void Fail()
    {
        Run(WorkStatus.None);
        throw new InvalidOperationException("no");
    }

    void Pass(float seconds)
    {
        for (int i = 0; i < seconds * 60; i++)
        {
            Play(1 / 60f);
            m_seconds += 1 / 60f;
            m_manager.OnUpdate();
            m_manager.OnLateUpdate();
        }
    }
}
