namespace Foundation.Tests;

public sealed class DeliveryCrashTests : AnalyticsTest
{
    const int Kills = 4;
    const int NumbersARun = 1_000_000;

    /// <summary>Three requests of ten events can be in flight when the program ends.</summary>
    const int MostUnderWay = 30;

    [Fact]
    public void A_killed_program_delivers_after_its_next_start_all_that_it_had_sent()
    {
        using var collector = new Collector();
        int answers = 0;
        collector.Answer = _ => answers++ % 4 == 3 ? 503 : 200;
        var sent = new List<int>();
        for (int run = 0; run < Kills; run++)
        {
            string[] program =
            [
                "exec", typeof(ReportingProgram).Assembly.Location,
                ReportingProgram.Argument, Folder, collector.Address, $"{run * NumbersARun}",
            ];
            var lines = KilledProgram.RunAndKill(program, lines: 60 + run * 17, milliseconds: run);
            sent.AddRange(KilledProgram.Numbers(lines, "sent"));
        }

        collector.Read(c => c.Answer = _ => 200);
        StartManager(collector.Address);
        RunUntil(() => Directory.GetFiles(PathOf("Analytics/CacheV2"), "*.txt").Length == 0);

        Assert.True(sent.Count >= Kills * 60);
        Assert.Empty(sent.Except(collector.Taken));
        Assert.Equal(collector.Taken.Distinct().Count(), collector.Taken.Count);
        Assert.InRange(collector.Repeated, 0, Kills * MostUnderWay);
    }
}
