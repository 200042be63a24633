using System.Text.Json;

namespace Foundation.WorkScheduling;

/// <summary>A job as it is stored.</summary>
public sealed class JobHandle
{
    /// <summary>Tells two jobs of one key apart.</summary>
    public string Id { get; set; } = "";

    public string Key { get; set; } = "";

    public DateTime ScheduledAt { get; set; }

    /// <summary>The name the job's class is registered by. Before there were such names, the full name of the class.</summary>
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
