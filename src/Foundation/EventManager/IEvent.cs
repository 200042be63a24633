namespace Foundation;

/// <summary>An event, as a small struct. A handler that sets it consumed stops it from reaching later handlers.</summary>
public interface IEvent
{
    bool IsConsumed { get; }
}
