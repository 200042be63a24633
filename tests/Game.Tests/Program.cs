using Game.Tests.Backend;
using Game.Tests.Economy;
using Game.Tests.Shop;

if (args is [PayingProgram.Argument, var folder, var lastAsked]) PayingProgram.Run(folder, lastAsked);
if (args is [OnlineProgram.Argument, var data, var address]) OnlineProgram.Run(data, address);
if (args is [OnlineProgram.OfflineArgument, var offlineData]) OnlineProgram.ListAssemblies(offlineData);
if (args is [ShoppingProgram.Argument, var shopData]) ShoppingProgram.Run(shopData);
