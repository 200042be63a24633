namespace Foundation;

/// <summary>
/// Something that happened, as a small value. A handler that sets it consumed stops it from reaching later handlers.
/// </summary>
public interface IEvent
{
    bool IsConsumed { get; }
}
