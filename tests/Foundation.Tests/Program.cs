using Foundation.Tests;

if (args is [SavingProgram.Argument, var folder]) SavingProgram.Run(folder);
