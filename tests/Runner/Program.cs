using System.Collections.Concurrent;
using Runner;

// What ./test and test.cmd do once everything is built, in the folder that holds them: all jobs, side by side.
// Arguments choose jobs by parts of their names.
var durations = new Durations("artifacts/tests/durations.json");
var jobs = Job.FindAll().Where(job => args.Length == 0 || args.Any(job.Name.Contains))
    .OrderByDescending(job => durations.Of(job.Name)).ToList();
var outcomes = new ConcurrentQueue<Outcome>();

// Most jobs keep more than one core busy at times. The longest begin first, so that none is left to run alone at the end.
var sideBySide = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(Environment.ProcessorCount * 3 / 4, 2) };
await Parallel.ForEachAsync(jobs, sideBySide, async (job, _) =>
{
    var outcome = await job.RunAsync();
    outcomes.Enqueue(outcome);
    Console.WriteLine($"{job.Name}: {outcome.Passed} passed, {outcome.Failed} failed, {outcome.Seconds:0} s");
});

durations.Save(outcomes);
foreach (var outcome in outcomes.Where(outcome => outcome.Failed > 0))
    Console.WriteLine($"\nfailed: {outcome.Name}\n{outcome.Report}");
int failed = outcomes.Sum(outcome => outcome.Failed);
Console.WriteLine($"{outcomes.Sum(outcome => outcome.Passed)} passed, {failed} failed");
return failed == 0 && jobs.Count > 0 ? 0 : 1;
