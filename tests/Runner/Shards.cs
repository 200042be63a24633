namespace Runner;

/// <summary>A project's tests share the game's state and run in turn, so a large project is split over processes.</summary>
static class Shards
{
    const int SourceBytesAShard = 150_000, MostShards = 6;

    /// <summary>Filters that take each test once: by its folder's namespace, and the last one whatever the others leave.</summary>
    public static List<string> FiltersOf(DirectoryInfo project)
    {
        int count = (int)Math.Clamp(SizeOf(project) / SourceBytesAShard, 1, MostShards);
        var shards = Enumerable.Range(0, count).Select(_ => new List<DirectoryInfo>()).ToList();
        foreach (var folder in project.GetDirectories().OrderByDescending(SizeOf).ThenBy(folder => folder.Name))
            shards.MinBy(shard => shard.Sum(SizeOf))!.Add(folder);
        var chosen = shards.SkipLast(1).Where(shard => shard.Count > 0).ToList();
        return
        [
            .. chosen.Select(shard => string.Join('|', shard.Select(folder => Test("~", folder)))),
            string.Join('&', chosen.SelectMany(shard => shard).Select(folder => Test("!~", folder))),
        ];

        string Test(string relation, DirectoryInfo folder) => $"FullyQualifiedName{relation}{project.Name}.{folder.Name}.";
    }

    static long SizeOf(DirectoryInfo folder) => folder.GetFiles("*.cs", SearchOption.AllDirectories).Sum(file => file.Length);
}
