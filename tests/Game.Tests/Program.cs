using Game.Tests.Economy;

if (args is [PayingProgram.Argument, var folder, var lastAsked]) PayingProgram.Run(folder, lastAsked);
