namespace Runner;

/// <summary>The lists of jobs.</summary>
static class Jobs
{
    /// <summary>Together, players with all seeds pass all levels when each begins so many after the one before.</summary>
    const int Seeds = 20, LevelsApart = 6;

    const string NotLong = "Category!=Long";

    static readonly string[] s_sources = ["src", "tests", "tools"];

    /// <summary>Runs after all usual jobs, since it counts their pictures.</summary>
    public static Job Census => Script("tests/Driver/census.txt", "pictures");

    /// <summary>What every change must pass.</summary>
    public static IEnumerable<Job> Usual() =>
    [
        .. new DirectoryInfo("tests").GetDirectories("*.Tests").SelectMany(TestProject),
        .. ScriptsIn("Scripts").Select(file => Script(file, "pictures")),
        .. s_sources.Select(Format),
    ];

    /// <summary>What finds a text, an icon or an introduction that was forgotten, and lines that aren't formatted.</summary>
    public static IEnumerable<Job> Content() =>
    [
        Tests("content", "Game.Tests", "FullyQualifiedName~Game.Tests.Content.|FullyQualifiedName~.IntroductionTests."),
        .. s_sources.Select(Format),
    ];

    /// <summary>The test classes with that in their names. A feature is found by that of its folder, such as "dart-night".</summary>
    public static IEnumerable<Job> Classes(string name) =>
        from project in new DirectoryInfo("tests").GetDirectories("*.Tests")
        let classes = Shards.ClassesOf(project)
            .FindAll(each => each.Contains(name.Replace("-", ""), StringComparison.OrdinalIgnoreCase))
        where classes.Count > 0
        select Tests($"{name} in {project.Name}", project.Name, $"({Shards.FilterOf(classes)})&{NotLong}");

    /// <summary>The usual scripts once more: with wide pictures, in Turkish, and in a window that is resized again and again.</summary>
    public static IEnumerable<Job> Looks() =>
        from look in (string[])["wide", "turkish", "resized"]
        from file in ScriptsIn("Scripts")
        let job = Script(file, $"pictures-{look}")
        select job with { Name = $"{job.Name} {look}", Arguments = [.. job.Arguments, look] };

    /// <summary>Whole careers, hours of wandering, and the tests of the category "Long".</summary>
    public static IEnumerable<Job> Long() =>
    [
        .. LongTests(),
        .. ScriptsIn("Long").SelectMany(ForEachSeed).Select(file => Script(file, "long")),
    ];

    /// <summary>Each class in a process of its own: one after the other, they would take longer than a job may.</summary>
    static IEnumerable<Job> LongTests() =>
        from file in Directory.GetFiles("tests/Game.Tests", "*.cs", SearchOption.AllDirectories)
        where File.ReadAllText(file).Contains("(\"Category\", \"Long\")")
        let name = Path.GetFileName(file).Split('.')[0]
        select Tests($"{name} long", "Game.Tests", $"Category=Long&FullyQualifiedName~.{name}.");

    static IEnumerable<string> ScriptsIn(string folder) =>
        Directory.GetFiles($"tests/Driver/{folder}", "*.txt").OrderByDescending(file => new FileInfo(file).Length);

    /// <summary>A script that says {seed} and {level} is written out once for each seed.</summary>
    static IEnumerable<string> ForEachSeed(string file)
    {
        string text = File.ReadAllText(file);
        if (!text.Contains("{seed}")) return [file];
        return Enumerable.Range(1, Seeds).Select(seed =>
        {
            string folder = Directory.CreateDirectory("artifacts/long").FullName;
            string copy = Path.Combine(folder, $"{Path.GetFileNameWithoutExtension(file)}-{seed:00}.txt");
            int level = 1 + (seed - 1) * LevelsApart;
            File.WriteAllText(copy, text.Replace("{seed}", $"{seed}").Replace("{level}", $"{level}"));
            return copy;
        });
    }

    static IEnumerable<Job> TestProject(DirectoryInfo project)
    {
        var filters = Shards.FiltersOf(project);
        if (filters.Count == 1) return [Tests(project.Name, project.Name, NotLong)];
        return filters.Select((filter, i) => Tests($"{project.Name} {i + 1}/{filters.Count}", project.Name, $"({filter})&{NotLong}"));
    }

    /// <summary>A hung test is aborted and reported by name.</summary>
    static Job Tests(string name, string project, string filter) => new(
        name,
        [
            "test", Built(project), "--nologo", "--logger", "console;verbosity=minimal", "--filter", filter,
            "--results-directory", "artifacts/tests", "--blame-hang-timeout", "5m", "--blame-hang-dump-type", "none",
        ],
        project,
        CountsTests: true);

    static Job Script(string file, string output)
    {
        string name = Path.GetFileNameWithoutExtension(file);
        return new Job(name, [Built("Driver"), file, $"artifacts/{output}/{name}"], "Driver");
    }

    static Job Format(string folder) =>
        new($"format of {folder}", ["format", "whitespace", "--folder", folder, "--verify-no-changes"]);

    static string Built(string project) => $"artifacts/bin/{project}/release/{project}.dll";
}
