namespace Foundation;

/// <summary>A lower value receives an event earlier. Values between the named ones may be used.</summary>
public enum Priority
{
    Critical = 0,
    VeryHigh = 10,
    High = 20,
    Normal = 30,
    Low = 40,
    VeryLow = 50,
    Last = 60,
}
