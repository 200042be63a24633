using Engine.Loop;

namespace Engine.Content;

/// <summary>A request to an <see cref="IPackSource"/> for one pack.</summary>
public interface IPackRequest : IOperation
{
    /// <summary>Null unless it has failed.</summary>
    Exception? Error { get; }

    /// <summary>From 0 to 1.</summary>
    float Progress { get; }

    /// <summary>Blocks until it is done.</summary>
    void WaitForCompletion();
}
