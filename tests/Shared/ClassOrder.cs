using Xunit.Abstractions;

// The state of engine and game is process-wide, so tests can't run in parallel.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Tests.Shared;

/// <summary>By name instead of at random: should one test ever depend on another, every run shows it, not one in a hundred.</summary>
public sealed class ClassOrder : ITestCollectionOrderer
{
    /// <summary>Called once, before the first test.</summary>
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> testCollections)
    {
        StaticState.Remember();
        return testCollections.OrderBy(collection => collection.DisplayName, StringComparer.Ordinal);
    }
}
