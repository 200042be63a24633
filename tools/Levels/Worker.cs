using System.Text.Json;
using Core.Gameplay;
using Driver;

namespace Levels;

/// <summary>Runs a game, and answers each order on its input with a report on its output.</summary>
static class Worker
{
    const double RestSeconds = 2.5;
    const int ToysNamed = 5;

    public static int Run(Job job)
    {
        var answers = Console.Out;
        Console.SetOut(Console.Error);
        QuietGame.Start(job.Command == Job.Sheet ? ContactSheet.WindowSize : null);
        var stand = new LevelStand(QuietGame.RunFrames);
        while (Console.ReadLine() is { } line)
        {
            var order = JsonSerializer.Deserialize<Order>(line)!;
            var level = LevelSerializer.Deserialize(order.Document)!;
            answers.WriteLine(JsonSerializer.Serialize(job.Command switch
            {
                Job.Try => new Trial(stand, order, level).Try(),
                Job.Balance => new Trial(stand, order, level).Balance(),
                Job.Boosters => new BoosterTrial(stand, order, level).Measure(),
                Job.Sheet => ContactSheet.TakePictures(stand, order.Number, level),
                _ => Check(stand, order, level),
            }));
        }

        return 0;
    }

    static Report Check(LevelStand stand, Order order, LevelData level)
    {
        var faults = new List<string>();
        foreach (var (index, stage) in LevelStand.StagesOf(level).Index())
        {
            var restless = stand.FindRestless(stage, RestSeconds);
            if (restless.Count == 0) continue;
            faults.Add($"{order.Number} {order.Name}, stage {index + 1}: {restless.Count} don't rest: "
                + string.Join(", ", restless.Take(ToysNamed)));
        }

        return new Report(order.Number, string.Join('\n', faults), faults.Count > 0);
    }
}
