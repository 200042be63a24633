using Core.Analytics.Offers;
using Core.Boosters;
using Core.Events;
using Core.Gameplay;
using Core.LiveOps.ChoiceOffers;
using Core.Shop.Data;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <summary>Three Stalls: a booster used in a level arms a trigger, and back in the menu that starts an offer.</summary>
public sealed class DorvoChoiceOfferService()
    : ChoiceOfferService<DorvoChoiceOfferService, DorvoChoiceOfferState>(
        new("DorvoChoiceOffer", "Dorvo Choice", Key, "dco_", ShopOfferKind.DorvoChoice)),
        IEventHandler<ReturnFromLevelEvent>, ILevelListener
{
    public const string Key = "dorvo_choice_offer";
    const string TriggerKey = "dorvo_choice_offer_trigger_pending", StartedLevelKey = "dorvo_choice_offer_started_level";
    const int BoosterSlotCount = 5;

    [Authored] DorvoChoiceOfferTuningConfig? m_tuningConfig;

    /// <summary>The highest level that the player has started.</summary>
    int m_startedLevel;

    public override LiveOpsButtonId ButtonId => new("DorvoChoiceOffer", LiveOpsButtonGroup.PinnedOffer, 4);

    /// <summary>What was bought is revealed even if the offer has been switched off since.</summary>
    protected override bool IsSwitchedOn => DorvoChoiceOfferFeature.Enabled || HasPendingReveal;

    public override int UnlockLevel => DorvoChoiceOfferConfig.UnlockLevel;

    public bool HasPlayedAtUnlock => m_startedLevel >= UnlockLevel;

    public override bool IsUnlocked =>
        DorvoChoiceOfferFeature.Enabled && PlayerLevel >= UnlockLevel && (HasPlayedAtUnlock || HasEvent);

    public bool HasPendingTrigger { get; private set; }

    public bool CanShowFromTrigger => HasPendingTrigger && IsUnlocked && (NeedsAutoShow || CanTriggerNow);

    public string DebugStatus =>
        (DorvoChoiceOfferFeature.Enabled ? "enabled" : "DISABLED (dorvo_choice_offer_enabled)")
        + (PlayerLevel < UnlockLevel ? $" | locked (lvl {PlayerLevel}/{UnlockLevel})" : " | level ok")
        + (HasPlayedAtUnlock ? " | session ok" : $" | NO SESSION at unlock yet (started lvl {m_startedLevel})")
        + DescribeSource(DorvoChoiceOfferConfig.HasDoc, m_tuningConfig != null)
        + (HasPendingTrigger ? " | trigger PENDING" : " | no trigger")
        + (RecordStatus ?? " | no offer (next booster level triggers one)");

    protected override ChoiceOfferGoods NextGoods => DorvoChoiceOfferConfig.Goods;

    protected override long DurationMs => DorvoChoiceOfferConfig.DurationMinutes * TimeSpan.MillisecondsPerMinute;

    protected override long CooldownMs => DorvoChoiceOfferConfig.CooldownMinutes * TimeSpan.MillisecondsPerMinute;

    public static bool UsedBoosterInLastLevel() => BoosterManager.Instance is var boosters && boosters != null
        && Enumerable.Range(0, BoosterSlotCount).Any(slot => boosters.UsedCount(slot) > 0);

    public override void OnCreate()
    {
        DorvoChoiceOfferConfig.Tuning = m_tuningConfig;
        base.OnCreate();
        EventManager.AddListener<ReturnFromLevelEvent>(this);
    }

    public void OnLevelStarted(int level)
    {
        if (level > m_startedLevel) Store(StartedLevelKey, m_startedLevel = level, "the started level");
    }

    public void OnBoosterUsed() => ArmTrigger("booster_used");

    void ILevelListener.OnBoosterUsed(bool isUnlimited)
    {
        if (!isUnlimited) OnBoosterUsed();
    }

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelEnded();

    void ILevelListener.OnLevelLost(FailCause cause) => OnLevelEnded();

    public void OnLevelEnded()
    {
        if (UsedBoosterInLastLevel()) ArmTrigger("level_end");
    }

    public void OnEventReceived(ref ReturnFromLevelEvent evt)
    {
        if (UsedBoosterInLastLevel()) ArmTrigger("menu_return");
        Tick();
    }

    /// <summary>A trigger that can't start an offer yet stays armed.</summary>
    /// <returns>Whether the screen should be shown now.</returns>
    public bool TryStartFromTrigger()
    {
        if (!HasPendingTrigger) return false;
        Tick();
        if (!HasActiveEvent && !CanTriggerNow) return false;
        ClearPendingTrigger();
        if (!HasEvent) StartOffer(DurationMs);
        return NeedsAutoShow;
    }

    public override void MarkAutoShown()
    {
        ClearPendingTrigger();
        base.MarkAutoShown();
    }

    public void ClearPendingTrigger()
    {
        if (HasPendingTrigger) SetTriggerPending(false);
    }

    public override void Validate()
    {
        var check = new ChoiceOfferGoodsCheck(Kind);
        if (!DorvoChoiceOfferConfig.HasSource) check.WarnOfNoSource(DorvoChoiceOfferConfig.Bundle.Key);
        check.Check("", NextGoods);
        check.WarnOfUnsoldRows("package or Buy All");
    }

    /// <summary>Also arms the trigger, so that the offer opens by itself.</summary>
    public override bool DebugTriggerNow(int minutes)
    {
        if (!base.DebugTriggerNow(minutes)) return false;
        ArmTrigger("manual");
        return true;
    }

    public override void DebugResetEvent()
    {
        ClearPendingTrigger();
        DorvoChoiceOfferConfig.Bundle.ClearCache();
        base.DebugResetEvent();
    }

    protected override void OnStateLoaded()
    {
        (HasPendingTrigger, m_startedLevel) = (Config.Get(TriggerKey, false), Config.Get(StartedLevelKey, 0));
        base.OnStateLoaded();
    }

    protected override void TickLifecycle()
    {
        base.TickLifecycle();
        if (HasEvent ? AutoShown : IsCoolingDown) ClearPendingTrigger();
    }

    protected override string? DebugTriggerRefusal() => IsUnlocked && HasSellableContent
        ? null
        : $"cannot trigger: enabled {DorvoChoiceOfferFeature.Enabled}, unlocked {IsUnlocked}, sellable {HasSellableContent}.";

    void ArmTrigger(string trigger)
    {
        if (HasPendingTrigger || !IsUnlocked) return;
        SetTriggerPending(true);
        OfferAnalytics.SendTriggerReceived(AnalyticsContext, trigger,
            OfferCustomParams.Create().Add("level", PlayerLevel).Add("cooling_down", IsCoolingDown).Add("unlocked", IsUnlocked));
    }

    void SetTriggerPending(bool pending) => Store(TriggerKey, HasPendingTrigger = pending, "the pending trigger");

    void Store<T>(string key, T value, string what)
    {
        try { Config.Set(key, value, ConfigFlags.Synced); }
        catch (Exception exception) { Warn($"Failed to save {what}: {exception.Message}"); }
    }
}

/// <inheritdoc/>
public sealed class DorvoChoiceOfferState : ChoiceOfferState;
