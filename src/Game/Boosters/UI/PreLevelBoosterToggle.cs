/*
 * Draws one booster slot from state held elsewhere: the stock, the shared selection, the player's
 * level and the windows of unlimited use. While enabled, the slot listens for changes to these
 * sources, and Refresh rebuilds the whole picture from scratch. A click on a locked slot tells the
 * unlock level, one on an unlimited slot does nothing, and otherwise it flips the selection or,
 * with nothing to select, offers a purchase.
 */
using Core.Boosters;
using Core.Economy;
using Core.LiveOps;
using Core.Shop.Data;
using Core.Texts;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>
/// A slot for a booster that runs at the start of a level. The selection itself is the <see cref="BoosterManager"/>'s, so all
/// slots of one booster show the same.
/// </summary>
public sealed class PreLevelBoosterToggle : Component
{
    public enum Host
    {
        PlayPopup = 0,
        TryAgainPopup = 1,
    }

    [Authored] Booster m_booster = null!;
    /// <summary>
    /// Only decides which source the purchase popup is given.
    /// </summary>
    [Authored] Host m_host;
    [Authored] Button m_button = null!;
    [Authored] Image m_icon = null!;

    /// <summary>Defaults to the icon's authored sprite.</summary>
    [Authored] Sprite? m_lockedSprite;

    [Authored] Text? m_countText, m_freeText;
    [Authored] SceneObject? m_purchaseIcon, m_freeBadge, m_armedBadge, m_armedHighlight;
    [Authored] List<SceneObject> m_countObjects = [], m_freeGlowObjects = [], m_unlimitedObjects = [], m_lockedObjects = [];

    /// <summary>Shows the level at which the booster unlocks.</summary>
    [Authored] Text? m_unlockLevelText;

    [Authored] CountdownView? m_unlimitedCountdown;
    [Authored] Feedback? m_toggleFeedback;

    /// <summary>Hides <see cref="m_visibilityRoot"/>, or the slot itself, while it has nothing to offer.</summary>
    [Authored] bool m_hideWhenNoneOwned;

    [Authored] SceneObject? m_visibilityRoot;

    public Booster Booster => m_booster;

    bool Locked => m_booster.IsLockedAt(PlayerLevel.Value);

    bool Armed => BoosterManager.IsPreLevelArmed(m_booster);

    bool ShowsUnlimited => !Locked && BoosterManager.HasUnlimited(m_booster);

    /// <summary>A booster is free on the level at which it unlocks.</summary>
    bool FreeLevel => PlayerLevel.Value == m_booster.UnlockLevel && !BoosterManager.HasUnlimited(m_booster);

    public override void OnCreate()
    {
        // Both fallbacks must be taken before Refresh replaces the icon's sprite, or the locked
        // picture would become the booster's own.
        if (m_visibilityRoot == null) m_visibilityRoot = Owner;
        if (m_lockedSprite == null) m_lockedSprite = m_icon.Sprite;
        if (m_unlimitedCountdown != null) m_unlimitedCountdown.SetTwoUnits(true);
        m_button.Clicked.Add(OnClick);
    }

    public override void OnEnable()
    {
        BoosterManager.PreLevelChanged += Refresh;
        PreLevelUnlimitedApplier.Changed += OnWindowChanged;
        EconomyService.Instance.Changed += OnEconomyChanged;
        Refresh();
    }

    /// <summary>
    /// Must mirror OnEnable: a handler left behind would keep refreshing a disabled slot, and
    /// enabling again would add a second one.
    /// </summary>
    public override void OnDisable()
    {
        BoosterManager.PreLevelChanged -= Refresh;
        PreLevelUnlimitedApplier.Changed -= OnWindowChanged;
        EconomyService.Instance.Changed -= OnEconomyChanged;
    }

    public void Refresh()
    {
        bool unlimited = ShowsUnlimited;
        // Comes before the selection is read below, because both calls can change it.
        if (unlimited) BoosterManager.AutoArmUnlimited(m_booster);
        else BoosterManager.DropExpiredAutoArm(m_booster);

        int owned = BoosterManager.OwnedCount(m_booster);
        // Locked wins over armed, and armed over free: on the unlock level the free badge gives
        // way once the slot is selected.
        bool locked = Locked, armed = !locked && Armed, free = FreeLevel && !armed;
        bool showsStock = !unlimited && !free && !locked && !armed;
        var picture = locked ? m_lockedSprite : m_booster.Icon;
        if (picture != null) m_icon.Sprite = picture;
        if (m_countText != null) m_countText.Value = owned.ToString();
        if (m_freeText != null && free) m_freeText.Value = Loc.Get("booster.free");
        if (m_unlockLevelText != null && locked) m_unlockLevelText.Value = Loc.LevelHeader(m_booster.UnlockLevel);
        SetActive(locked, [.. m_lockedObjects]);
        SetActive(unlimited, [.. m_unlimitedObjects]);
        SetActive(free, [m_freeBadge, .. m_freeGlowObjects]);
        // With none of the other states in force, 3 owned shows the count and 0 shows the purchase
        // icon instead.
        SetActive(showsStock && owned > 0, [.. m_countObjects]);
        SetActive(showsStock && owned <= 0, m_purchaseIcon);
        SetActive(armed && !unlimited, m_armedBadge);
        SetActive(armed, m_armedHighlight);
        if (unlimited) SyncUnlimitedCountdown();
        // Reads Armed itself, not the local, which is false while locked; a selected booster thus
        // keeps its slot visible even then.
        if (m_hideWhenNoneOwned) SetActive(unlimited || free || owned > 0 || Armed, m_visibilityRoot);
    }

    static void SetActive(bool active, params ReadOnlySpan<SceneObject?> parts)
    {
        foreach (var part in parts)
        {
            if (part != null) part.SetActive(active);
        }
    }

    void OnWindowChanged(GameResourceType window) => Refresh();

    void OnEconomyChanged(GameResourceType type)
    {
        // Windows count too, as they can change unlimited use while the booster's own stock stays
        // the same.
        if (type == m_booster.ResourceType || PreLevelUnlimitedApplier.IsWindow(type)) Refresh();
    }

    void SyncUnlimitedCountdown()
    {
        if (m_unlimitedCountdown == null || BoosterManager.UnlimitedEndTimeUtc(m_booster) is not { } end) return;
        // Refresh runs on many events, so the end is set only when it differs.
        if (m_unlimitedCountdown.GetEndDate() != end) m_unlimitedCountdown.SetEndDate(end);
        // When the time is up, Refresh runs again and can drop the automatic selection.
        m_unlimitedCountdown.OnCountdownFinished = Refresh;
    }

    void OnClick()
    {
        var hub = UIController.Instance;
        if (Locked)
        {
            if (hub != null) hub.TellUnlockLevel(m_booster.UnlockLevel);
            return;
        }

        if (ShowsUnlimited) return;
        // Armed is part of the test so that a selected booster can be deselected even with none
        // owned.
        if (Armed || FreeLevel || BoosterManager.OwnedCount(m_booster) > 0) Flip();
        else if (hub != null)
        {
            bool afterLoss = m_host == Host.TryAgainPopup;
            hub.ShowPurchaseBooster(
                true, m_booster, afterLoss ? PurchaseBoosterPopup.SourceTryAgainPopup : PurchaseBoosterPopup.SourcePlayPopup);
        }
    }

    void Flip()
    {
        bool wasArmed = Armed;
        // Free is claimed only when switching on; deselecting passes false even on the unlock
        // level.
        BoosterManager.SetPreLevelArmed(m_booster, !wasArmed, free: !wasArmed && FreeLevel);
        // Reads the state back, so a change that did not take effect plays no feedback.
        if (Armed != wasArmed) m_toggleFeedback?.Play();
    }
}
