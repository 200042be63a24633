using System.Globalization;
using Foundation.Tests;

namespace Game.Tests.Economy;

public sealed class EconomyCrashTests : StorageTest
{
    [Fact]
    public void A_program_killed_at_any_moment_has_paid_and_charged_everything_once()
    {
        int[] asked = new int[KilledProgram.Lanes];
        KilledProgram.KillOften((lane, random) =>
        {
            string[] program =
            [
                "exec", typeof(PayingProgram).Assembly.Location, PayingProgram.Argument, PathOf("lane" + lane),
                asked[lane].ToString(CultureInfo.InvariantCulture),
            ];
            var lines = KilledProgram.RunAndKill(program, lines: random.Next(1, 12), milliseconds: random.Next(15));
            Assert.DoesNotContain(lines, line => line.StartsWith("LOST"));
            asked[lane] = KilledProgram.Numbers(lines, "asked").LastOrDefault(asked[lane]);
        });
        Assert.DoesNotContain(0, asked);
    }
}
