using Levels;

try
{
    var job = Job.Parse(args);
    return job.IsWorker ? Worker.Run(job) : await Foreman.RunAsync(job);
}
catch (Exception e) when (e is SketchException or FormatException)
{
    Console.Error.WriteLine(e.Message);
    return 2;
}
