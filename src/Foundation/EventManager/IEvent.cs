namespace Foundation;

/// <summary>Something that happened, as a small value. A handler that sets it consumed keeps it from those after it.</summary>
public interface IEvent
{
    bool IsConsumed { get; }
}
