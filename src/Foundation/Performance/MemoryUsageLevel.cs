namespace Foundation.Performance;

/// <summary>How much of the machine's memory is in use, by all processes.</summary>
public enum MemoryUsageLevel
{
    Unknown,
    Low,
    Medium,
    High,
    Critical,
}
