// The game's state is process-wide, so tests can't run in parallel.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
