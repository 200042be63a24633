using System.Text.Json;
using Engine.Loop;
using Engine.Objects;

namespace Foundation.WorkScheduling;

/// <summary>
/// Keeps jobs on disk until they are done, and retries them with backoff, now and after every start. A job that is added under
/// the key of another one takes its place.
/// </summary>
public sealed class PersistentJobService : Service<PersistentJobService>
{
    const int MostJobs = 100;

    readonly Dictionary<string, JobHandle> m_handles = new(MostJobs);
    LocalCache<JobHandle> m_cache = null!;

    [Authored] float m_initialBackoffSeconds = 2;
    [Authored] float m_backoffMultiplier = 2;
    [Authored] float m_maxBackoff = 30;
    [Authored] float m_canRunCheckInterval = 1;

    /// <summary>
    /// Registers a job class, at the latest when services are created. The name is stored in players' files, so keep it when the
    /// class is renamed.
    /// </summary>
    public static void Register<T>(string name) where T : IPersistentJob => JobTypes.Add(name, typeof(T));

    public static string GenerateUniqueKey() => Guid.NewGuid().ToString();

    public override void OnCreate()
    {
        base.OnCreate();
        m_cache = new LocalCache<JobHandle>("persistent_jobs");
        m_handles.Clear();
        foreach (var handle in m_cache.GetLast(MostJobs)) m_handles[handle.Key] = handle;
        foreach (var handle in m_handles.Values) RunJobAsync(handle).Forget();
    }

    /// <summary>Stores the job and begins to run it.</summary>
    /// <returns>Its key, a new one if none was given; null if it could not be stored.</returns>
    public string? AddJob(IPersistentJob jobInstance, string? key = null)
    {
        try
        {
            if (string.IsNullOrWhiteSpace(key)) key = GenerateUniqueKey();
            var handle = new JobHandle
            {
                Id = GenerateUniqueKey(),
                Key = key,
                ScheduledAt = Time.LocalNow.DateTime,
            };
            handle.SetJobInstance(jobInstance);
            Log.Message(
                $"[PersistentJobService] Scheduling job of type {jobInstance.GetType().Name} ({key}) for immediate execution.");
            m_cache.CreateOrUpdate(key, handle);
            m_handles[key] = handle;
            RunJobAsync(handle).Forget();
            return key;
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return null;
        }
    }

    /// <summary>An attempt that is under way goes on to its end, and is the last one.</summary>
    public bool RemoveJob(string key)
    {
        if (!m_handles.Remove(key)) return false;
        m_cache.Delete(key);
        return true;
    }

    /// <summary>A copy of the job as it was stored.</summary>
    public IPersistentJob? GetJob(string key)
    {
        if (m_handles.TryGetValue(key, out var handle)) return handle.GetJobInstance();
        Log.Error("[PersistentJobService] No job found with key: " + key);
        return null;
    }

    public bool JobExists(string key) => m_handles.ContainsKey(key);

    /// <summary>False once the job is done, was removed or replaced.</summary>
    public bool IsCurrent(JobHandle handle) => m_handles.TryGetValue(handle.Key, out var current) && current.Id == handle.Id;

    async Promise RunJobAsync(JobHandle handle)
    {
        await Promise.Yield();
        IPersistentJob job;
        try
        {
            job = handle.GetJobInstance();
            job.OnDeserialize();
        }
        catch (Exception e)
        {
            // It stays on disk, since it may be a purchase, and is tried again at the next start.
            Log.Exception(e);
            if (IsCurrent(handle)) m_handles.Remove(handle.Key);
            return;
        }

        float backoff = m_initialBackoffSeconds;
        int attempt = 1;
        while (IsCurrent(handle))
        {
            try
            {
                if (!job.CanRun())
                {
                    await Promise.Wait(m_canRunCheckInterval);
                    continue;
                }

                await job.RunAsync();
                Finish(handle);
                return;
            }
            catch (Exception e) when (AbortJobException.FindIn(e) is { } abort)
            {
                Log.Message($"[PersistentJobService] Job of type {handle.JobType} ({handle.Key}) was aborted: {abort.Message}");
                Finish(handle);
                return;
            }
            catch (Exception e)
            {
                string problem = $"Job of type {handle.JobType} ({handle.Key}) failed on attempt {attempt++}.";
                Log.Exception(new InvalidOperationException($"[PersistentJobService] {problem}", e));
            }

            if (!IsCurrent(handle)) return;
            await Promise.Wait(backoff);
            backoff = Math.Min(backoff * m_backoffMultiplier, m_maxBackoff);
        }
    }

    void Finish(JobHandle handle)
    {
        if (IsCurrent(handle)) RemoveJob(handle.Key);
    }
}

/// <summary>A job as it is stored.</summary>
public sealed class JobHandle
{
    /// <summary>Tells two jobs of one key apart.</summary>
    public string Id { get; set; } = "";

    public string Key { get; set; } = "";

    public DateTime ScheduledAt { get; set; }

    /// <summary>The name the job's class is registered by.</summary>
    public string JobType { get; set; } = "";

    public string JobJson { get; set; } = "";

    public void SetJobInstance(IPersistentJob job)
    {
        JobType = JobTypes.NameOf(job.GetType());
        JobJson = JsonSerializer.Serialize(job, job.GetType());
    }

    /// <exception cref="TypeLoadException">No class is registered by the stored name.</exception>
    public IPersistentJob GetJobInstance() =>
        (IPersistentJob)(JsonSerializer.Deserialize(JobJson, JobTypes.Find(JobType))
            ?? throw new JsonException($"Job {Key} is stored as null."));
}
