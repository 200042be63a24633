using Foundation.Tests;
using Foundation.Tests.Services;

switch (args)
{
    case [SavingProgram.Argument, var folder]:
        SavingProgram.Run(folder);
        break;
    case [ReportingProgram.Argument, var folder, var collector, var first]:
        ReportingProgram.Run(folder, collector, int.Parse(first));
        break;
    case [LogTests.CrashArgument, var folder]:
        LogTests.Crash(folder);
        break;
}
