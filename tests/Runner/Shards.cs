namespace Runner;

/// <summary>A project's tests share the game's state and run in turn, so a large project is split over processes.</summary>
static class Shards
{
    const int ClassesAShard = 20, MostShards = 4;

    /// <summary>Filters that together select each test once: by class name, with the last one taking the rest.</summary>
    public static List<string> FiltersOf(DirectoryInfo project)
    {
        var classes = ClassesOf(project);
        int count = Math.Clamp(classes.Count / ClassesAShard, 1, MostShards);
        var chosen = classes.Index().GroupBy(each => each.Index % count, each => each.Item).SkipLast(1).ToList();
        return
        [
            .. chosen.Select(FilterOf),
            string.Join('&', chosen.SelectMany(shard => shard).Select(name => $"FullyQualifiedName!~.{name}.")),
        ];
    }

    public static List<string> ClassesOf(DirectoryInfo project) =>
        [.. project.GetFiles("*Tests.cs", SearchOption.AllDirectories)
            .Select(file => Path.GetFileNameWithoutExtension(file.Name)).Distinct().Order(StringComparer.Ordinal)];

    public static string FilterOf(IEnumerable<string> classes) =>
        string.Join('|', classes.Select(name => $"FullyQualifiedName~.{name}."));
}
