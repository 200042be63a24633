using Foundation.Tests;

switch (args)
{
    case [SavingProgram.Argument, var folder]:
        SavingProgram.Run(folder);
        break;
    case [ReportingProgram.Argument, var folder, var collector, var first]:
        ReportingProgram.Run(folder, collector, int.Parse(first));
        break;
}
