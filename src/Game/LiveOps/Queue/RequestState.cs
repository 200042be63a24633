namespace Core.LiveOps;

/// <summary>The life of a <see cref="SequenceRequest"/>.</summary>
enum RequestState
{
    Waiting,
    Running,
    Executed,

    /// <summary>The menu loop reached its cap first, or the flow had nothing to show when its turn came.</summary>
    Dropped,

    Cleared,
}
