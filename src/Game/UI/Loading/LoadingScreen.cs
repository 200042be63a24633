using Core.LiveOps;
using Engine.Content;
using Engine.Device;
using Engine.Loop;
using Engine.UI;
using Foundation.Asynchronous;

namespace Core.UI;

/// <summary>
/// Covers the game with the next of its pictures while something loads. A picture that can't be read keeps nobody from the work, and
/// even if that fails, the cover is removed and the follow-up action runs.
/// </summary>
public sealed class LoadingScreen : Component
{
    /// <summary>The longest wait for work behind the cover.</summary>
    public const float MaxHoldSeconds = 4;

    /// <summary>Frames to wait, so that what was loaded has been drawn once or twice.</summary>
    const int SettleFrames = 3;

    const string IndexKey = "loading_screen_index";

    static readonly HashSet<HoldHandle> s_holds = [];
    static LoadingScreen? s_instance;
    static int s_shows;

    /// <summary>Holds the picture, in place of the component's own object.</summary>
    [Authored] SceneObject? m_screenParent;

    /// <summary>How long the picture is fully seen at least.</summary>
    [Authored] float m_minDuration = 1;

    [Authored] float m_fadeInDuration = 0.12f;
    [Authored] float m_fadeOutDuration = 0.25f;
    [Authored] EaseSelector m_fadeOutEase = JTEase.Linear;
    [Authored] List<TemplateReference> m_loadingScreens = [];

    /// <summary>Stands in for a picture that isn't on the disk. It must ship with the game.</summary>
    [Authored] TemplateReference m_fallbackLoadingScreen = null!;

    /// <summary>The picture of the game's start, for when the game starts afresh.</summary>
    [Authored] TemplateReference? m_splashLoadingScreen;

    bool[] m_screenAvailable = [];

    /// <summary>The stored one may come from a version with more pictures.</summary>
    int WantedIndex => Math.Clamp(NextIndex, 0, m_loadingScreens.Count - 1);

    public static LoadingScreen? Instance => s_instance != null ? s_instance : null;

    /// <summary>From the start of a show until the last cover has faded.</summary>
    public static bool IsVisible => s_shows > 0;

    /// <summary>Nothing else can be seen. That has been so for a picture at least.</summary>
    public static bool CoversAll { get; private set; }

    /// <summary>The picture that the next show uses; it is kept from one run to the next.</summary>
    public static int NextIndex
    {
        get => Preferences.GetInt(IndexKey);
        set => Preferences.SetInt(IndexKey, value);
    }

    /// <summary>The cover stays until the hold is disposed, or for <see cref="MaxHoldSeconds"/>.</summary>
    public static IDisposable Hold()
    {
        var hold = new HoldHandle();
        s_holds.Add(hold);
        return hold;
    }

    /// <summary>Has the picture of the next show decoded ahead.</summary>
    public static void PrepareNext()
    {
        if (Instance == null) return;
        var art = Assets.Find<SceneObject>(Instance.NextArt().Key);
        if (art != null) Canvases.Prepare(art);
    }

    public static Promise<bool> WaitUntilHiddenAsync() => Promise.WaitUntil(static () => !IsVisible);

    public override void OnCreate()
    {
        s_instance = this;
        RefreshAvailability();
    }

    public void Show(Action? loadingAction, Action? postLoadingAction, bool useSplashArt = false) => ShowAsync(
        () =>
        {
            loadingAction?.Invoke();
            return Promise.Resolved();
        },
        postLoadingAction, useSplashArt).Forget();

    /// <param name="postLoadingAction">Runs when the cover is gone, before the menu's flows may go on.</param>
    public async Promise ShowAsync(Func<Promise> loadingAction, Action? postLoadingAction, bool useSplashArt = false)
    {
        using var queueHold = MainSequenceService.Instance.BlockExecution();
        SceneObject? art = null;
        AssetHandle<SceneObject>? template = null;
        s_shows++;
        try
        {
            template = ChooseArt(useSplashArt).Load();
            template.WaitForCompletion();
            if (template.Error is { } error) Log.Exception(error, this);
            else art = template.Result!.Clone(m_screenParent != null ? m_screenParent : Owner);

            var group = art != null ? art.Get<CanvasGroup>() : null;
            if (group != null)
            {
                group.Alpha = 0;
                await group.JTAlpha(1, m_fadeInDuration, JTEase.Linear);
            }

            await UntilCoverIsSeenAsync();
            CoversAll = true;
            await WorkBehindCoverAsync(loadingAction);
            CoversAll = false;
            if (group != null) await group.JTAlpha(0, m_fadeOutDuration, m_fadeOutEase);
        }
        finally
        {
            UIController.Deactivate(art);
            if (art != null) art.Destroy();
            template?.Release();
            s_shows--;
            postLoadingAction?.Invoke();
        }
    }

    /// <summary>Shows one of the pictures, with nothing behind it.</summary>
    public void DebugShow(int index)
    {
        NextIndex = index;
        DebugShowNext();
    }

    public void DebugShowScreen1() => DebugShow(0);

    public void DebugShowScreen2() => DebugShow(1);

    public void DebugShowNext() => Show(null, null);

    public void DebugShowSplash() => Show(null, null, useSplashArt: true);

    /// <summary>Work that holds up the frames must not leave a half transparent cover on the display.</summary>
    static async Promise UntilCoverIsSeenAsync()
    {
        while (FrameLoop.IsCatchingUp) await Promise.Yield();
        await Promise.Yield();
    }

    static async Promise WaitForHoldsAsync()
    {
        if (s_holds.Count == 0) return;
        double start = Time.UnscaledNow;
        if (await Promise.WaitUntil(static () => s_holds.Count == 0, MaxHoldSeconds))
        {
            Log.Message($"[LoadingScreen] Fade-out held {(Time.UnscaledNow - start) * 1000:0} ms for work behind the cover.");
            return;
        }

        Log.Warning($"[LoadingScreen] Fade-out hold timed out after {MaxHoldSeconds * 1000:0} ms "
            + $"({s_holds.Count} hold(s) never released) — fading anyway.");

        // Holds that timed out are dropped, or they would delay every later show too.
        s_holds.Clear();
    }

    async Promise WorkBehindCoverAsync(Func<Promise> loadingAction)
    {
        double earliestEnd = Time.UnscaledNow + m_minDuration;
        try { await loadingAction(); }
        catch (Exception exception) { Log.Exception(exception, this); }
        await Promise.WaitUntil(() => Time.UnscaledNow >= earliestEnd);
        await Promise.WaitFrames(SettleFrames);
        await WaitForHoldsAsync();
    }

    /// <summary>Finds out which pictures are on the disk, and downloads the others for later shows.</summary>
    public void RefreshAvailability()
    {
        m_screenAvailable = new bool[m_loadingScreens.Count];
        for (int i = 0; i < m_loadingScreens.Count; i++)
        {
            if (!m_loadingScreens[i].IsValid) continue;
            var size = Catalogue.GetDownloadSize(m_loadingScreens[i].Key);
            m_screenAvailable[i] = size.WaitForResult() == 0 && size.Status == AssetStatus.Succeeded;
            size.Release();
            if (!m_screenAvailable[i]) DownloadAsync(i).Forget();
        }
    }

    async Promise DownloadAsync(int index)
    {
        var download = Catalogue.Download(m_loadingScreens[index].Key);
        await ((IOperation)download).ToPromise();
        m_screenAvailable[index] = download.Status == AssetStatus.Succeeded;
        download.Release();
    }

    /// <summary>A picture that has yet to be downloaded is never waited for.</summary>
    TemplateReference ChooseArt(bool useSplashArt)
    {
        if (useSplashArt && m_splashLoadingScreen is { IsValid: true }) return m_splashLoadingScreen;
        var art = NextArt();
        NextIndex = (WantedIndex + 1) % m_loadingScreens.Count;
        return art;
    }

    TemplateReference NextArt() => m_screenAvailable[WantedIndex] ? m_loadingScreens[WantedIndex] : m_fallbackLoadingScreen;

    sealed class HoldHandle : IDisposable
    {
        public void Dispose() => s_holds.Remove(this);
    }
}
