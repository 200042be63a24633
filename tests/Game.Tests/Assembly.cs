// The game's state is one for the whole process.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
