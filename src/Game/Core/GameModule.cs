using Core.Analytics;
using Core.Gameplay;
using Core.Texts;
using Engine.Assets;
using Foundation.Rendering;

namespace Core;

/// <summary>Starts what the game needs before its first scene.</summary>
public static class GameModule
{
    /// <summary>Called once by the program's start, when content can be loaded.</summary>
    public static void Connect()
    {
        CultureBootstrap.ForceInvariantCulture();
        CoreBalanceProvider.Install();
        MonetizationDeviceValues.Install();
        GameplayModule.Connect();
        IOSColorSpaceMessageReceiver.Initialize();
        Assets.Load<SceneObject>("services/Services").Clone();
    }
}
