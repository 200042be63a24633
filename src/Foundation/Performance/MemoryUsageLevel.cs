namespace Foundation.Performance;

/// <summary>How much of the machine's memory is taken, by whatever program.</summary>
public enum MemoryUsageLevel
{
    Unknown,
    Low,
    Medium,
    High,
    Critical,
}
