using Engine.Loop;

namespace Engine.Content;

/// <summary>A pack on its way from an <see cref="IPackSource"/>.</summary>
public interface IPackRequest : IOperation
{
    /// <summary>None unless it has failed.</summary>
    Exception? Error { get; }

    /// <summary>From 0 to 1.</summary>
    float Progress { get; }

    /// <summary>Blocks until it is done.</summary>
    void WaitForCompletion();
}
