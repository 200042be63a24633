using Foundation.Tests;

namespace Game.Tests.Shop;

public sealed class PurchaseCrashTests : StorageTest
{
    [Fact]
    public void A_program_killed_at_any_moment_owns_what_was_paid_for_exactly_once()
    {
        KilledProgram.KillOften((lane, random) =>
        {
            string[] program = ["exec", typeof(ShoppingProgram).Assembly.Location, ShoppingProgram.Argument, PathOf("lane" + lane)];
            Directory.CreateDirectory(program[^1]);

            // The delivery follows the second and the fifth line. The first one in a run is slow, since its code is compiled.
            var (line, milliseconds) = random.Next(4) switch
            {
                0 or 1 => (2, random.Next(150)),
                2 => (5, random.Next(6)),
                _ => (random.Next(1, 7), random.Next(40)),
            };
            Assert.DoesNotContain(KilledProgram.RunAndKill(program, line, milliseconds), static line => line.StartsWith("LOST"));
        });
    }
}
