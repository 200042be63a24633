using System.Diagnostics;
using System.Text.Json;

namespace Runner;

/// <summary>Builds the solution, or only what the chosen jobs run.</summary>
static class Build
{
    const string Solution = "Toys.slnx", Filter = "artifacts/tests/chosen.slnf";

    /// <param name="projects">Names of folders under tests/; null builds everything.</param>
    public static bool Succeeds(IEnumerable<string>? projects)
    {
        string[] arguments = ["build", Solution, "-c", "Release", "-nologo", "-v", "quiet", "-clp:ErrorsOnly;WarningsOnly"];
        if (projects != null)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Filter)!);
            string path = Path.GetRelativePath(Path.GetDirectoryName(Filter)!, Solution);
            var chosen = projects.Select(name => $"tests/{name}/{name}.csproj");
            File.WriteAllText(Filter, JsonSerializer.Serialize(new { solution = new { path, projects = chosen } }));
            arguments[1] = Filter;
        }

        using var build = Process.Start("dotnet", arguments);
        build.WaitForExit();
        return build.ExitCode == 0;
    }
}
