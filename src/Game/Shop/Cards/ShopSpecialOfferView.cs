using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Backend;
using Engine.Drawing;
using Engine.Languages;
using Engine.UI;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Shop;

/// <summary>The card of a bundle: its coins, a slot for the removal of ads or unlimited lives, and boxes of boosters.</summary>
public sealed class ShopSpecialOfferView : ShopCard
{
    [Authored] Text m_nameText = null!;
    [Authored] List<RewardText> m_rewardTexts = [];
    [Authored] string m_infinityLabel = "<size=365%>∞</size>";
    [Authored] ShopBundleBoosterItem m_leftSlot = null!;
    [Authored] Sprite m_noAdsIcon = null!, m_infiniteLifeIcon = null!;
    [Authored] float m_infiniteLifeIconScale = 0.9f;
    [Authored] ShopBundleBoosterBox m_inGameSection = null!, m_preGameSection = null!, m_commonSection = null!;
    [Authored] SceneObject m_leftSeparator = null!, m_rightSeparator = null!;
    [Authored] SceneObject m_ribbon = null!;
    [Authored] Image m_background = null!, m_goldIconImage = null!;
    [Authored] Dictionary<SpecialOfferColor, Sprite> m_backgrounds = [];
    [Authored] Dictionary<SpecialOfferColor, TextStyle> m_nameStyles = [];
    [Authored] Dictionary<SpecialOfferColor, TextGradient> m_nameGradients = [];
    [Authored] Dictionary<GoldIconTypes, Sprite> m_goldIcons = [];

    string m_nameKey = "";

    public override void OnEnable() => Localization.SelectedLocaleChanged += ShowName;

    public override void OnDisable() => Localization.SelectedLocaleChanged -= ShowName;

    public void Initialize(ShopManifestEntry entry)
    {
        Sell(entry);
        string? adsLabel = !entry.RemovesAds ? null
            : entry.RemoveAdsMinutes < 1 ? m_infinityLabel : DurationFormat.AdRemoval(entry.RemoveAdsMinutes);
        Show(entry.LocalizationKey, Reward.ToRewards(entry.Rewards), adsLabel, entry);
    }

    /// <param name="hideAdRows">The player has no ads anyway.</param>
    public void Initialize(
        ShopOfferDto offer, ShopManifestEntry? style, bool hideAdRows, string? storefrontKey, string? shopVersion)
    {
        Sell(offer, storefrontKey, shopVersion);
        var rewards = ShopProductRegistrar.RewardsOf(ShopModelExtensions.Rewards(offer.CurrentStep()));
        if (hideAdRows) rewards.RemoveAll(PurchaseFlowController.IsAdRemoval);
        long minutes = Reward.Total(rewards, GameResourceType.TimedNoAds);
        string? adsLabel = Reward.Total(rewards, GameResourceType.NoAds) > 0 ? "∞"
            : minutes > 0 ? DurationFormat.AdRemoval(minutes) : null;
        Show(style?.LocalizationKey is { Length: > 0 } key ? key : offer.OfferId, rewards, adsLabel, style);
    }

    /// <param name="adsLabel">None if the bundle doesn't remove ads.</param>
    void Show(string nameKey, List<Reward> rewards, string? adsLabel, ShopManifestEntry? style)
    {
        m_nameKey = nameKey;
        ShowName(null);
        foreach (var row in m_rewardTexts)
        {
            long amount = Reward.Total(rewards, row.Type);
            row.Root.SetActive(amount > 0);
            row.Label.Value = UIRewardItem.FormatCount(row.Type, amount);
        }

        if (BindLeftSlot(adsLabel, Reward.Total(rewards, GameResourceType.InfiniteLives)))
            rewards.RemoveAll(static reward => reward.Type == GameResourceType.InfiniteLives);
        BindRewardContainer(ShopBundleBoosterBox.Collect(rewards));
        if (style != null) ApplyStyle(style);
    }

    void ShowName(Locale? locale) => m_nameText.Value = Loc.GetOrRaw(m_nameKey) ?? "";

    /// <returns>Whether the lives are shown there.</returns>
    bool BindLeftSlot(string? adsLabel, long lifeMinutes)
    {
        bool showsLives = adsLabel == null && lifeMinutes >= 1;
        m_leftSlot.Owner.SetActive(showsLives || adsLabel != null);
        if (showsLives) m_leftSlot.Bind(m_infiniteLifeIcon, DurationFormat.HoursMinutes(lifeMinutes), m_infiniteLifeIconScale);
        else if (adsLabel != null) m_leftSlot.Bind(m_noAdsIcon, adsLabel, 1);
        return showsLives;
    }

    void BindRewardContainer(List<Reward> boosters)
    {
        var inGame = boosters.FindAll(static reward => ShopBundleBoosterBox.IsInGameBooster(reward.Type));
        var preGame = boosters.Except(inGame).ToList();
        bool hasBoth = inGame.Count > 0 && preGame.Count > 0;
        m_inGameSection.Show(hasBoth ? inGame : []);
        m_preGameSection.Show(hasBoth ? preGame : []);
        m_commonSection.Show(hasBoth ? [] : boosters);
        m_leftSeparator.SetActive(m_leftSlot.Owner.ActiveSelf && boosters.Count > 0);
        m_rightSeparator.SetActive(hasBoth);
    }

    void ApplyStyle(ShopManifestEntry style)
    {
        m_ribbon.SetActive(style.ShowRibbon);
        if (m_backgrounds.TryGetValue(style.OfferColor, out var background)) m_background.Sprite = background;
        if (m_nameStyles.TryGetValue(style.OfferColor, out var lettering)) m_nameText.Style = lettering;
        if (m_nameGradients.TryGetValue(style.OfferColor, out var gradient)) m_nameText.Gradient = gradient;
        if (m_goldIcons.TryGetValue(style.GoldIcon, out var gold)) m_goldIconImage.Sprite = gold;
        ShowIcon(style);
        ShowBadge(style.Badge);
    }

    /// <summary>A row that shows the amount of one resource, and is hidden without it.</summary>
    public sealed class RewardText
    {
        [Authored] public GameResourceType Type { get; set; }

        [Authored] public Text Label { get; set; } = null!;

        [Authored] public SceneObject Root { get; set; } = null!;
    }
}
