using Core.Analytics.Offers;
using Core.Events;
using Core.Gameplay;
using Core.LiveOps;
using DorvoBrumo.Backend.Version;
using Engine.Content;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.UI;

namespace Core.UI;

/// <summary>The first scene: shows the logo while the services start, loads the menu behind it and fades away.</summary>
public sealed class Splash : Component
{
    public const string SceneName = "Splash";

    const int FrameRate = 60;

    [Authored] CanvasGroup? m_overlay;
    [Authored] string m_mainSceneName = UIController.SceneName;

    /// <summary>
    /// Templates of the main scene. One is loaded in each of the frames in which the services get ready, since the picture would stand
    /// still while the scene loads them all.
    /// </summary>
    [Authored] List<string> m_loadsAhead = [];

    /// <summary>How long the cover stays after the menu is loaded.</summary>
    [Authored] float m_holdDuration = 2;

    [Authored] float m_fadeDuration = 0.4f;

    /// <summary>Unloaded once the splash is gone.</summary>
    [Authored] List<Texture> m_splashTextures = [];

    public override void OnStart()
    {
        LoadAheadAsync().Forget();
        BootAsync().Forget();
    }

    /// <summary>Applies the global settings that hold for the whole run.</summary>
    public static void ApplyRunSettings()
    {
        Time.TargetFrameRate = FrameRate;
        PhysicsPerformanceManager.LimitFrames();
    }

    /// <summary>Tells the menu's flows that the player can see them from now on.</summary>
    public static void AnnounceStart()
    {
        OfferMenuVisits.OnMenuEnabled();
        Service.EventManager.SendEvent(new GameInitializedEvent());
    }

    async Promise LoadAheadAsync()
    {
        await Promise.WaitUntil(static () => ServiceLoader.HasInstance);
        foreach (string template in m_loadsAhead)
        {
            await Promise.Yield();
            Assets.Find<SceneObject>(template);
        }
    }

    async Promise BootAsync()
    {
        ApplyRunSettings();
        await Promise.WaitUntil(static () => Service.IsInitialized);
        if (ForcedUpdateService.Instance.IsUpdateRequired)
        {
            Log.Warning($"[Splash] Forced update required ({ForcedUpdateService.Instance.Reason}): the main scene is not loaded.");
            return;
        }

        if (Scenes.Load(m_mainSceneName) is not { } load)
        {
            Log.Error($"[Splash] Could not load scene '{m_mainSceneName}'.");
            return;
        }

        using (MainSequenceService.Instance.BlockExecution())
        {
            await Promise.WaitUntil(() => load.IsDone);
            Scenes.SetActive(load.Scene);
            await FadeOutOverlayAsync();
        }

        var unload = Scenes.Unload(Owner.Scene!);
        await Promise.WaitUntil(() => unload.IsDone);
        await Promise.WaitFrames(2);
        foreach (var texture in m_splashTextures)
        {
            if (texture != null) texture.Unload();
        }

        AnnounceStart();
    }

    async Promise FadeOutOverlayAsync()
    {
        if (m_overlay == null) return;
        double start = Time.UnscaledNow + m_holdDuration;
        await Promise.WaitUntil(() => Time.UnscaledNow >= start);
        m_overlay.BlocksTouches = false;
        while (Time.UnscaledNow - start < m_fadeDuration)
        {
            m_overlay.Alpha = 1 - (float)(Time.UnscaledNow - start) / m_fadeDuration;
            await Promise.Yield();
        }

        m_overlay.Owner.SetActive(false);
    }
}
