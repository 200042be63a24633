using System.Collections.Concurrent;
using Runner;

// What ./test and test.cmd do once everything is built, in the folder that holds them: all jobs, side by side.
// --long and --looks choose other jobs than the usual ones; further arguments choose by parts of their names.
string[] names = [.. args.Where(argument => argument is not ("--long" or "--looks"))];
var offered = args.Contains("--long") ? Jobs.Long() : args.Contains("--looks") ? Jobs.Looks() : Jobs.Usual();
var durations = new Durations("artifacts/tests/durations.json");
var jobs = offered.Where(job => names.Length == 0 || names.Any(job.Name.Contains))
    .OrderByDescending(job => durations.Of(job.Name)).ToList();
string logs = Directory.CreateDirectory("artifacts/logs").FullName;
var outcomes = new ConcurrentQueue<Outcome>();

// Most jobs keep more than one core busy at times. The longest begin first, so that none is left to run alone at the end.
var sideBySide = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(Environment.ProcessorCount * 3 / 4, 2) };
await Parallel.ForEachAsync(jobs, sideBySide, async (job, _) => await RunAsync(job));
if (args.Length == 0) await RunAsync(Jobs.Census);

durations.Save(outcomes);
foreach (var outcome in outcomes.Where(outcome => outcome.Failed > 0))
    Console.WriteLine($"\nfailed: {outcome.Name}\n{outcome.Report}");
int failed = outcomes.Sum(outcome => outcome.Failed);
Console.WriteLine($"{outcomes.Sum(outcome => outcome.Passed)} passed, {failed} failed");
return failed == 0 && jobs.Count > 0 ? 0 : 1;

async Task RunAsync(Job job)
{
    var outcome = await job.RunAsync();
    outcomes.Enqueue(outcome);
    Console.WriteLine($"{job.Name}: {outcome.Passed} passed, {outcome.Failed} failed, {outcome.Seconds:0} s");
    await File.WriteAllTextAsync(Path.Combine(logs, job.Name.Replace('/', '-') + ".log"), outcome.Report);
}
