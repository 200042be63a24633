using System.Collections.Concurrent;
using Runner;

// What ./test and test.cmd do, in the folder that holds them: builds what is needed, then runs all jobs side by side.
// --long and --looks choose other jobs than the usual ones; further arguments choose by parts of their names. Whoever works on one
// feature also learns what its content lacks. --second-try gives the first few that failed another run, each alone: a busy
// machine may be to blame.
const int MostSecondTries = 5;
bool isLong = args.Contains("--long"), isLooks = args.Contains("--looks"), hasSecondTry = args.Contains("--second-try");
string[] names = [.. args.Where(argument => argument is not ("--long" or "--looks" or "--second-try"))];
bool isUsual = names.Length == 0 && !isLong && !isLooks;
IEnumerable<Job> offered = isLong ? Jobs.Long() : isLooks ? Jobs.Looks() : [.. Jobs.Usual(), .. names.SelectMany(Jobs.Classes)];
Job[] always = names.Length == 0 || isLong || isLooks ? [] : [.. Jobs.Content()];
Job[] choice = [.. offered.Concat(always)];
if (names.FirstOrDefault(name => !choice.Any(job => job.Name.Contains(name))) is { } unknown)
{
    Console.WriteLine($"There is no test or script named {unknown}. ./test content looks only for mistakes in content.");
    Console.WriteLine("0 passed, 1 failed");
    return 1;
}

string[] parts = [.. names.Where(name => name != "content")];
Job[] chosen = [.. choice.Where(job => names.Length == 0 || parts.Any(job.Name.Contains)).UnionBy(always, job => job.Name)];
if (!Build.Succeeds(isUsual ? null : chosen.Select(job => job.Project).OfType<string>().Distinct()))
{
    Console.WriteLine("failed: build\n0 passed, 1 failed");
    return 1;
}

var durations = new Durations("artifacts/tests/durations.json");
string logs = Directory.CreateDirectory("artifacts/logs").FullName;
var outcomes = new ConcurrentDictionary<string, Outcome>();

// Most jobs keep more than one core busy at times. The longest begin first, so that none is left to run alone at the end.
var sideBySide = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(Environment.ProcessorCount * 3 / 4, 2) };
await Parallel.ForEachAsync(
    chosen.OrderByDescending(job => durations.Of(job.Name)), sideBySide, async (job, _) => await RunAsync(job));
Job[] again = hasSecondTry ? [.. chosen.Where(HasFailed).Take(MostSecondTries)] : [];
foreach (var job in again) await RunAsync(job);
if (isUsual) await RunAsync(Jobs.Census);

durations.Save(outcomes.Values);
foreach (var job in again.Where(job => !HasFailed(job))) Console.WriteLine($"passed at the second try: {job.Name}");
foreach (var outcome in outcomes.Values.Where(outcome => outcome.Failed > 0))
    Console.WriteLine($"failed: {outcome.Name}, see {LogOf(outcome.Name)}");
int failed = outcomes.Values.Sum(outcome => outcome.Failed);
Console.WriteLine($"{outcomes.Values.Sum(outcome => outcome.Passed)} passed, {failed} failed");
return failed == 0 ? 0 : 1;

bool HasFailed(Job job) => outcomes[job.Name].Failed > 0;

async Task RunAsync(Job job)
{
    var outcome = await job.RunAsync();
    outcomes[job.Name] = outcome;
    string line = $"{job.Name}: {outcome.Passed} passed, {outcome.Failed} failed, {outcome.Seconds:0} s";
    Console.WriteLine(outcome.Failed == 0 ? line : $"\n{line}\n{outcome.Report}\n");
    await File.WriteAllTextAsync(LogOf(job.Name), outcome.Report);
}

string LogOf(string job) => Path.Combine(logs, job.Replace('/', '-') + ".log");
