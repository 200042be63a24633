namespace Core.LiveOps.DorvoChoiceOffer;

/// <summary>Commands and status for the options panel, and validation of the settings.</summary>
public sealed partial class DorvoChoiceOfferService
{
    public string DebugStatus =>
        (DorvoChoiceOfferFeature.Enabled ? "enabled" : "DISABLED (dorvo_choice_offer_enabled)")
        + (PlayerLevel < UnlockLevel ? $" | locked (lvl {PlayerLevel}/{UnlockLevel})" : " | level ok")
        + (HasPlayedAtUnlock ? " | session ok" : $" | NO SESSION at unlock yet (started lvl {m_startedLevel})")
        + DescribeSource(DorvoChoiceOfferConfig.HasDoc, m_tuningConfig != null)
        + (HasPendingTrigger ? " | trigger PENDING" : " | no trigger")
        + (RecordStatus ?? " | no offer (next booster level triggers one)");

    /// <summary>Logs a warning for each mistake in the packages and their rows.</summary>
    public void Validate()
    {
        if (!DorvoChoiceOfferConfig.HasSource) WarnOfNoSource(DorvoChoiceOfferConfig.Bundle.Key);
        HashSet<string> sold = [];
        ValidatePackageSet("", NextGoods, sold);
        WarnOfUnsoldRows(sold, "package or Buy All");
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

    protected override string? DebugTriggerRefusal() => IsUnlocked && HasSellableContent
        ? null
        : $"cannot trigger: enabled {DorvoChoiceOfferFeature.Enabled}, unlocked {IsUnlocked}, sellable {HasSellableContent}.";
}
