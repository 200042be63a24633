using DorvoBrumo.Ads;
using Engine.Content;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;
using Foundation;

namespace Desktop.Ads;

/// <summary>
/// Stands in for the ad networks: every ad is a short film of the game's own toys, which earns nothing and tracks nobody.
/// As with a real SDK, no answer comes before the next frame.
/// </summary>
public sealed class HouseAdNetwork : IAdMediation
{
    /// <summary>The setting that holds a <see cref="HouseAdBehaviour"/>.</summary>
    public const string BehaviourKey = "house_ads_behaviour";

    const int InternalError = -1;
    const float BannerShare = 0.06f;

    readonly HashSet<(AdKind, string)> m_loaded = [];

    /// <summary>Units that have a price floor, which the free house ads never meet.</summary>
    readonly HashSet<(AdKind, string)> m_floored = [];

    HouseAdView? m_view;
    SceneObject? m_banner;

    public bool IsInitialized { get; private set; }

    public IAdListener<AdInfo>? Listener { private get; set; }

    public AdConsent Consent { get; } = new(ConsentGeography.Other, null, "DoesNotApply");

    public bool HasSupportedConsentPlatform => false;

    public bool IsPlayingInWindow => m_view != null;

    static HouseAdBehaviour Behaviour =>
        Enum.TryParse(Config.Get<string>(BehaviourKey), out HouseAdBehaviour chosen) ? chosen : default;

    public void Initialize(Action<AdConsent> onInitialized) => MainThread.Post(() =>
    {
        IsInitialized = true;
        onInitialized(Consent);
    });

    public void SetUnitParameter(AdKind kind, string unit, string key, string? value)
    {
        if (key != MaxCpmEngine.FloorKey) return;
        if (value is null or "0") m_floored.Remove((kind, unit));
        else m_floored.Add((kind, unit));
    }

    public void Load(AdKind kind, string unit) => MainThread.Post(() =>
    {
        if (Behaviour == HouseAdBehaviour.NoFill || m_floored.Contains((kind, unit)))
        {
            m_loaded.Remove((kind, unit));
            Listener?.OnLoadFailed(kind, unit, new(AdError.NoFill, "No fill"));
            return;
        }

        m_loaded.Add((kind, unit));
        Listener?.OnLoaded(kind, unit, Describe(kind, unit, null));
    });

    public bool IsReady(AdKind kind, string unit) => m_loaded.Contains((kind, unit)) && Behaviour != HouseAdBehaviour.NoFill;

    public void Show(AdKind kind, string unit, string? placement)
    {
        bool wasLoaded = m_loaded.Remove((kind, unit));
        if (Behaviour == HouseAdBehaviour.Hangs) return;
        var ad = Describe(kind, unit, placement);
        MainThread.Post(() =>
        {
            if (!wasLoaded) Listener?.OnDisplayFailed(kind, unit, ad, new(AdError.NotReady, "Not ready"));
            else if (Behaviour == HouseAdBehaviour.Fails)
                Listener?.OnDisplayFailed(kind, unit, ad, new(InternalError, "Display failed"));
            else Play(kind, ad);
        });
    }

    public void CreateBanner(string unit)
    {
        m_banner = Open("features/ads/Banner");
        m_banner.SetActive(false);
    }

    public void SetBannerVisible(string unit, bool isVisible)
    {
        m_banner!.SetActive(isVisible);
        Screen.BottomStrip = isVisible ? BannerShare : 0;
    }

    public void ShowDebugger() => Log.Message($"[HouseAds] {Behaviour}; loaded: {string.Join(", ", m_loaded)}");

    public bool HasPrivacyString(string key) => false;

    public void ShowConsentFlow(Action onCompleted) => MainThread.Post(onCompleted);

    public void SetUserConsent(bool hasConsent) { }

    public void SetUserId(string userId) { }

    public void SetExtraParameter(string key, string value) { }

    public void TrackEvent(string name, IReadOnlyDictionary<string, string>? parameters) { }

    static AdInfo Describe(AdKind kind, string unit, string? placement) => new()
    {
        AdUnit = unit,
        Format = AdInfo.FormatOf(kind),
        Network = "House",
        CreativeId = "topple",
        Placement = placement ?? "",
        Revenue = 0,
        RevenuePrecision = "exact",
    };

    static SceneObject Open(string template)
    {
        var root = Assets.Load<SceneObject>(template).Clone();
        Scenes.KeepAcrossLoads(root);
        Canvases.DrawWhenRead(root);
        return root;
    }

    void Play(AdKind kind, AdInfo ad)
    {
        bool isSeen = Behaviour != HouseAdBehaviour.EndsAtOnce;
        if (isSeen) m_view = Open("features/ads/HouseAd").Get<HouseAdView>();
        Listener?.OnDisplayed(kind, ad.AdUnit, ad);
        Listener?.OnRevenuePaid(kind, ad.AdUnit, ad);
        if (isSeen) m_view!.Play(kind == AdKind.Rewarded, End);
        else End(wasWatched: true);

        void End(bool wasWatched)
        {
            m_view = null;
            if (wasWatched && kind == AdKind.Rewarded) Listener?.OnRewardEarned();
            Listener?.OnHidden(kind, ad.AdUnit, ad);
        }
    }
}

/// <summary>What the <see cref="HouseAdNetwork"/> does with a request. All but the first are for trying the game out.</summary>
public enum HouseAdBehaviour
{
    Plays,

    /// <summary>Nothing is seen, and the reward is earned.</summary>
    EndsAtOnce,

    NoFill,

    /// <summary>Ads load, but can't be displayed.</summary>
    Fails,

    /// <summary>Ads load, but a show never gets an answer.</summary>
    Hangs,
}
