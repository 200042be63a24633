using Core.Analytics;
using Core.Gameplay;
using Core.Shop;
using Core.Texts;
using DorvoBrumo.Retention;
using Engine.Content;
using Engine.Drawing;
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
        RetentionAnalyticsService.CaptureFirstLaunch();
        GameplayModule.Connect();
        IOSColorSpaceMessageReceiver.Initialize();
        ShopProductRegistrar.Hook();
    }

    /// <summary>May be called a frame ahead, so that <see cref="StartServices"/> takes less time.</summary>
    public static void ReadServices() => LoadServices();

    /// <summary>Only the first picture can do without them.</summary>
    /// <inheritdoc cref="LocalDatabaseService.CheckFiles" path="/exception"/>
    public static void StartServices()
    {
        LocalDatabaseService.CheckFiles();
        LoadServices().Clone();
        Egos.ListenFromLaunch();
        ShopAdOffer.ListenFromLaunch();
    }

    /// <summary>Services reference the textures of features that a player may not open for days, so none is preloaded.</summary>
    static SceneObject LoadServices() => Texture.WithoutReadingAhead(static () => Assets.Load<SceneObject>("services/Services"));
}
